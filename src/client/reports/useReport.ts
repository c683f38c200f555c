import { keepPreviousData, useQuery, type QueryKey } from '@tanstack/react-query';

import { REPORTK } from '@/client/cache/queryKeys';
import type { Page } from '@/rules/wire';

/** How long figures count as fresh while nothing is written on this device. */
export const REPORT_FRESH_MS = 60_000;

/** The figures of a report. They are only read while it is on show. */
export function useReport<Data>(queryKey: QueryKey, queryFn: () => Promise<Data>, shown: boolean, retry = 1) {
  return useQuery({ queryKey, queryFn, enabled: shown, staleTime: REPORT_FRESH_MS, retry });
}

/** A page of the rows behind a report. Whoever comes back to the reports reads all of them again. */
export function useReportRows<Query extends object, Rows extends Page<unknown>>(
  report: string,
  query: Query,
  fetchRows: (query: Query) => Promise<Rows>,
  shown: boolean,
  retry = 1,
) {
  return useQuery({
    queryKey: REPORTK.rows(report, query),
    queryFn: () => fetchRows(query),
    enabled: shown,
    staleTime: REPORT_FRESH_MS,
    retry,
    placeholderData: keepPreviousData,
  });
}
