import { STOCK_REQUEST_CHANGES, STOCKK } from '@/client/cache/queryKeys';
import { useFreshInSight } from '@/client/cache/useFreshInSight';
import { useListQuery } from '@/client/cache/useListQuery';
import { useAddition } from '@/client/cache/useWrite';

import { fetchExpiry, requestDisposal, type ExpiryWindow } from './expiry';

export function useExpiry(urgency: ExpiryWindow, page: number) {
  const queryKey = STOCKK.expiry(urgency, page);
  const lots = useListQuery({ queryKey, queryFn: () => fetchExpiry(urgency, page), staleTime: 30_000 });
  useFreshInSight(queryKey, 30_000);
  return lots;
}

export function useRequestDisposal() {
  return useAddition('disposal', requestDisposal, STOCK_REQUEST_CHANGES, (isApproved) =>
    isApproved
      ? ['Disposal recorded', 'Stock was removed from the lot.']
      : ['Disposal requested', 'Stock is removed once a manager approves it.'],
  );
}
