import { useQuery, type QueryKey } from '@tanstack/react-query';

import { REPORTK } from '@/client/cache/queryKeys';
import { useListQuery } from '@/client/cache/useListQuery';
import type { Page } from '@/rules/wire';

/** How long figures count as fresh while nothing is written on this device. */
export const REPORT_FRESH_MS = 60_000;

/** The figures of a report. They are only read while it is on show. */
export function useReport<Data>(queryKey: QueryKey, queryFn: () => Promise<Data>, shown: boolean, retry = 1) {
  return useQuery({ queryKey, queryFn, enabled: shown, staleTime: REPORT_FRESH_MS, retry });
}

/** A page of the rows behind a report. */
export function useReportRows<Query extends object, Rows extends Page<unknown>>(
  report: string,
  query: Query,
  fetchRows: (query: Query) => Promise<Rows>,
  shown: boolean,
  retry = 1,
) {
  return useListQuery({
    queryKey: REPORTK.rows(report, query),
    queryFn: () => fetchRows(query),
    enabled: shown,
    staleTime: REPORT_FRESH_MS,
    retry,
  });
}
