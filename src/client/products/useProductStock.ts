import { useQuery } from '@tanstack/react-query';

import { LOT_CHANGES, PRODK } from '@/client/cache/queryKeys';
import { untilRead } from '@/client/cache/untilRead';
import { useWrite } from '@/client/cache/useWrite';

import { fetchProductBatches, updateBatch, type BatchDraft } from './lots';
import { fetchProductDistribution, fetchProductInventory, fetchProductVariants } from './productStock';

export function useProductInventory(id: string, enabled = true, staleTime = 15_000) {
  const queryFn = () => fetchProductInventory(id);
  return useQuery({ queryKey: PRODK.inventory(id), queryFn, enabled, staleTime });
}

export function useProductVariants(id: string, enabled = true) {
  const queryFn = () => fetchProductVariants(id);
  const refetchInterval = untilRead;
  return useQuery({ queryKey: PRODK.variants(id), queryFn, enabled, staleTime: 30_000, refetchInterval });
}

export function useProductDistribution(id: string) {
  return useQuery({ queryKey: PRODK.distribution(id), queryFn: () => fetchProductDistribution(id), staleTime: 30_000 });
}

export function useProductBatches(id: string) {
  return useQuery({ queryKey: PRODK.batches(id), queryFn: () => fetchProductBatches(id), staleTime: 15_000 });
}

export function useUpdateBatch(productId: string) {
  return useWrite((draft: BatchDraft) => updateBatch(productId, draft), LOT_CHANGES, 'Batch updated');
}
