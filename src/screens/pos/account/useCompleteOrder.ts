import { ORDER_CHANGES } from '@/client/cache/queryKeys';
import { useSendCart } from '@/screens/pos/checkout/useSendCart';

import { recordOrder } from './recordOrder';

export function useCompleteOrder(onError: (error: Error) => void) {
  return useSendCart(recordOrder, ORDER_CHANGES, onError);
}
