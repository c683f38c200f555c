import { useQuery } from '@tanstack/react-query';

import { ORDER_CHANGES, RETK } from '@/client/cache/queryKeys';
import { useListQuery } from '@/client/cache/useListQuery';
import { useAddition } from '@/client/cache/useWrite';
import { notify } from '@/platform/notices';
import { peso } from '@/rules/fmt';

import {
  fetchReturnable,
  fetchReturns,
  processReturn,
  type ReturnDraft,
  type ReturnFilters,
  type ReturnSource,
} from './returns';

export function useReturns(filters: ReturnFilters) {
  return useListQuery({ queryKey: RETK.list(filters), queryFn: () => fetchReturns(filters), staleTime: 15_000 });
}

/** The lines of which something can come back, read again for each return. */
export function useReturnable(source: ReturnSource) {
  return useQuery({
    queryKey: RETK.lines(source.kind, source.id),
    queryFn: () => fetchReturnable(source),
    staleTime: 0,
  });
}

export function useProcessReturn() {
  return useAddition(
    'return',
    processReturn,
    ORDER_CHANGES,
    ({ returnNo, pending, total }, { source, creditAction }: ReturnDraft) => {
      const name = ['Return', returnNo].filter(Boolean).join(' ');
      if (pending) {
        notify('info', `${name} pending approval`, 'Refund once a manager approves it.');
        return null;
      }
      const fromDrawer = source.kind === 'pos' || creditAction === 'refund';
      return [`${name} done`, fromDrawer ? `Refund ${peso(total)} from the drawer.` : `${peso(total)} returned.`];
    },
    'Return failed',
  );
}
