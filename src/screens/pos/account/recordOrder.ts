import { SALESK } from '@/client/cache/queryKeys';
import { orRefresh } from '@/client/cache/useWrite';
import { completeOrder, type SoldOrder, type SoldOrderInput } from '@/client/orders/newOrder';
import type { SoldCart } from '@/screens/pos/cart/useCartStore';
import { recordCart } from '@/screens/pos/checkout/recordCart';
import { keepWhileSent } from '@/screens/pos/checkout/sentCart';

import type { AccountReading } from './accountSale';

export interface SentOrder extends SoldCart {
  order: SoldOrderInput;
  /** The cart as it was when the cashier confirmed it. */
  reading: AccountReading;
}

export type RecordedOrder = SoldOrder & Pick<SentOrder, 'reading'>;

export function recordOrder(sent: SentOrder, onRecorded?: (order: RecordedOrder) => void): Promise<RecordedOrder> {
  const write = async () => ({
    ...(await orRefresh(completeOrder(sent.order, sent.key), [SALESK.customers])),
    reading: sent.reading,
  });
  return recordCart(sent, () => keepWhileSent(sent, write), onRecorded);
}
