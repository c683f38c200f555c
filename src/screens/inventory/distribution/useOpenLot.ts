import { useRouter } from 'expo-router';

import type { DistRecord } from '@/client/inventory/distribution';

/** Leads from a record to the trace of its lot. Goods outside lots have none. */
export function useOpenLot() {
  const router = useRouter();
  return {
    onOpen: ({ batchId }: DistRecord) =>
      router.push({ pathname: '/online/distribution/[batchId]', params: { batchId: batchId ?? '' } }),
    canOpen: ({ batchId }: DistRecord) => batchId !== null,
  };
}
