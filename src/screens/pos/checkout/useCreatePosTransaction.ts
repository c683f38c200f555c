import { POSK } from '@/client/cache/queryKeys';

import { recordSale } from './recordSale';
import { useSendCart } from './useSendCart';

const CHANGED = [POSK.all];

export function useCreatePosTransaction(onError: (error: Error) => void) {
  return useSendCart(recordSale, CHANGED, onError);
}
