import { useQuery } from '@tanstack/react-query';

import { ADJUSTMENTK, DECISION_CHANGES, STOCK_REQUEST_CHANGES } from '@/client/cache/queryKeys';
import { useFreshInSight } from '@/client/cache/useFreshInSight';
import { useListQuery } from '@/client/cache/useListQuery';
import { useDecision, useWrite, useAddition } from '@/client/cache/useWrite';

import {
  approveAdjustment,
  checkCounts,
  fetchAdjustments,
  fetchBatchesForAdjustment,
  rejectAdjustment,
  submitAdjustment,
  type Adjustment,
  type AdjustmentForm,
  type AdjustmentStatus,
} from './adjustments';

export function useAdjustments(status: AdjustmentStatus | '', page: number) {
  return useListQuery({
    queryKey: ADJUSTMENTK.list(status, page),
    queryFn: () => fetchAdjustments(status, page),
    staleTime: 15_000,
  });
}

/** Counts are compared with them, so they are read anew for every product that is picked. */
export function useBatchesForAdjustment(productId: string, warehouseId: string, variantId: string | null) {
  const queryKey = ADJUSTMENTK.lots(productId, warehouseId, variantId ?? '');
  const lots = useQuery({
    queryKey,
    queryFn: () => fetchBatchesForAdjustment(productId, warehouseId, variantId),
    enabled: productId !== '' && warehouseId !== '',
    staleTime: 0,
    gcTime: 0,
  });
  useFreshInSight(queryKey, 30_000);
  return lots;
}

export function useSubmitAdjustment() {
  return useAddition(
    'stock adjustment',
    async (form: AdjustmentForm, key, isAgain) => {
      // The first try may have changed the stock itself.
      if (!isAgain) await checkCounts(form);
      return submitAdjustment(form, key);
    },
    STOCK_REQUEST_CHANGES,
    (isApproved) =>
      isApproved ? 'Stock adjusted' : ['Adjustment submitted', 'Stock changes once a manager approves it.'],
    'Could not submit',
  );
}

export function useApproveAdjustment() {
  return useDecision(
    ({ id }: Pick<Adjustment, 'id' | 'adjustmentNo'>) => approveAdjustment(id),
    DECISION_CHANGES,
    (_, { adjustmentNo }) => `${adjustmentNo ?? 'Adjustment'} approved`,
    'Could not approve',
  );
}

/** An adjustment with the reason why it is refused, as typed. */
export interface Rejection extends Pick<Adjustment, 'id' | 'adjustmentNo'> {
  reviewNotes: string;
}

export function useRejectAdjustment() {
  return useWrite(
    ({ id, reviewNotes }: Rejection) => rejectAdjustment(id, reviewNotes),
    DECISION_CHANGES,
    (_, { adjustmentNo }) => `${adjustmentNo ?? 'Adjustment'} rejected`,
    'Could not reject',
  );
}
