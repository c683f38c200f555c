import { ORDER_CHANGES } from '@/client/cache/queryKeys';
import { useSendCart } from '@/screens/pos/checkout/useSendCart';

import { recordOrder, type RecordedOrder, type SentOrder } from './recordOrder';

type OnOrder = Pick<Parameters<typeof useSendCart<SentOrder, RecordedOrder>>[0], 'onError' | 'onConnectionChange'>;

export function useCompleteOrder(on: OnOrder) {
  return useSendCart<SentOrder, RecordedOrder>({ record: recordOrder, changed: ORDER_CHANGES, ...on });
}
