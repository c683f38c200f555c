import { useQuery } from '@tanstack/react-query';

import { CUSTOMERK, SALESK } from '@/client/cache/queryKeys';
import { useWrite } from '@/client/cache/useWrite';

import { adjustLoyalty, fetchLoyalty, fetchLoyaltyTx } from './loyalty';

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
  return useWrite(
    ({ points, reason }: { points: number; reason: string }) => adjustLoyalty(customerId, points, reason),
    [SALESK.customers],
    'Points adjusted',
    'Could not adjust points',
  );
}
