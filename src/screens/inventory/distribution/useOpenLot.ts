import { useRouter } from 'expo-router';

import type { DistRecord } from '@/client/inventory/distribution';

/** Opens the trace of a record's lot. Goods without a lot have none. */
export function useOpenLot() {
  const router = useRouter();
  return {
    onOpen: ({ batchId }: DistRecord) =>
      router.push({ pathname: '/online/distribution/[batchId]', params: { batchId: batchId ?? '' } }),
    canOpen: ({ batchId }: DistRecord) => batchId !== null,
  };
}
