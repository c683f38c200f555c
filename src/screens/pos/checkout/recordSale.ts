import { createTransaction, type PosSaleRequest } from '@/client/register/sales';
import type { PosTransaction } from '@/rules/records/PosTransaction';
import { cartActions, type SoldCart } from '@/screens/pos/cart/useCartStore';

export interface SentSale extends SoldCart {
  request: PosSaleRequest;
}

const DRAWN_MS = 50;

/**
 * A recorded sale leaves the cart, also when a lock has taken its sheet away meanwhile. A screen that is told of it
 * gets the moment to say so before the cart behind it is drawn anew.
 */
export async function recordSale(sent: SentSale, onRecorded?: (sale: PosTransaction) => void) {
  const sale = await createTransaction(sent.request, sent.key);
  if (onRecorded) {
    onRecorded(sale);
    await new Promise((resolve) => setTimeout(resolve, DRAWN_MS));
  }
  cartActions.takeOut(sent);
  return sale;
}
