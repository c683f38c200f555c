import { useQuery } from '@tanstack/react-query';

import { CUSTOMERK, SALESK } from '@/client/cache/queryKeys';
import { useAddition } from '@/client/cache/useWrite';
import { amountOf } from '@/rules/amountOf';

import { adjustLoyalty, fetchLoyalty, fetchLoyaltyTx } from './loyalty';
import type { ReasonDraft } from './ReasonDraft';

export function useLoyalty(customerId: string) {
  return useQuery({
    queryKey: CUSTOMERK.loyalty(customerId),
    queryFn: () => fetchLoyalty(customerId),
    staleTime: 15_000,
  });
}

export function useLoyaltyTx(customerId: string) {
  return useQuery({
    queryKey: CUSTOMERK.loyaltyEntries(customerId),
    queryFn: () => fetchLoyaltyTx(customerId),
    staleTime: 15_000,
  });
}

export function useAdjustLoyalty(customerId: string) {
  return useAddition(
    `points of ${customerId}`,
    ({ amount, reason }: ReasonDraft, key) => adjustLoyalty(customerId, amountOf(amount) ?? 0, reason, key),
    [SALESK.customers],
    'Points adjusted',
    'Could not adjust points',
  );
}
