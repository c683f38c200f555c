import { STOCK_REQUEST_CHANGES, STOCKK } from '@/client/cache/queryKeys';
import { useListQuery } from '@/client/cache/useListQuery';
import { useAddition } from '@/client/cache/useWrite';

import { fetchExpiry, requestDisposal, type ExpiryWindow } from './expiry';

export function useExpiry(urgency: ExpiryWindow, page: number) {
  return useListQuery({
    queryKey: STOCKK.expiry(urgency, page),
    queryFn: () => fetchExpiry(urgency, page),
  });
}

export function useRequestDisposal() {
  return useAddition('disposal', requestDisposal, STOCK_REQUEST_CHANGES, (isApproved) =>
    isApproved
      ? ['Disposal recorded', 'Stock was removed from the lot.']
      : ['Disposal requested', 'Stock is removed once a manager approves it.'],
  );
}
