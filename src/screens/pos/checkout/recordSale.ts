import { createTransaction, type PosSaleRequest } from '@/client/register/sales';
import type { PosTransaction } from '@/rules/records/PosTransaction';
import type { SoldCart } from '@/screens/pos/cart/useCartStore';

import { recordCart } from './recordCart';

export interface SentSale extends SoldCart {
  request: PosSaleRequest;
}

export function recordSale(sent: SentSale, onRecorded?: (sale: PosTransaction) => void): Promise<PosTransaction> {
  return recordCart(sent, () => createTransaction(sent.request, sent.key), onRecorded);
}
