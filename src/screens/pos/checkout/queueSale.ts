import { ringOfflineSale } from '@/client/register/offlineSales';
import { timeOf } from '@/rules/businessTime';

import { buildOfflinePayload, offlineReceiptView, type OfflineSale } from './offlineSale';
import { recordCart } from './recordCart';
import type { SoldSale } from './SoldSale';

/**
 * Uses the cart's own key: if the server has already recorded it and only the answer was lost, it won't record it
 * twice.
 */
export function queueSale(sale: OfflineSale, onRecorded?: (sold: SoldSale) => void): Promise<SoldSale> {
  // After an empty battery, the clock may say that it is years ago.
  const at = new Date(Math.max(Date.now(), timeOf(sale.openedAt) || 0)).toISOString();
  const { payload, total } = buildOfflinePayload(sale, at);
  const queue = async () => offlineReceiptView(await ringOfflineSale(payload, { total, key: sale.key }), sale, at);
  return recordCart(sale, queue, onRecorded);
}
