import { createTransaction, type PosSaleRequest } from '@/client/register/sales';
import type { PosTransaction } from '@/rules/records/PosTransaction';
import type { SoldCart } from '@/screens/pos/cart/useCartStore';

import { recordCart } from './recordCart';
import { keepWhileSent } from './sentCart';

export interface SentSale extends SoldCart {
  request: PosSaleRequest;
}

export function recordSale(sent: SentSale, onRecorded?: (sale: PosTransaction) => void): Promise<PosTransaction> {
  const send = () => createTransaction(sent.request, sent.key);
  return recordCart(sent, () => keepWhileSent(sent, send), onRecorded);
}
