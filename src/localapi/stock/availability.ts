import type { AppDbTx } from '@/devicedb/AppDb';
import { roundQty } from '@/rules/roundQty';

import { readProductStock, sellable, todayKey, type ProductStock } from './lots';

/**
 * How much pending orders have reserved of each product, in a single query. An order that is being sold leaves itself
 * out.
 */
export async function readReservations(db: AppDbTx, excludeOrderId = ''): Promise<ReadonlyMap<string, number>> {
  // Goes from the few drafts to their lines. The inner query for the drafts only needs an index.
  const rows = await db.all<{ product_id: string; reserved: number }>(
    `SELECT item.product_id, sum(item.quantity * ifnull(item.pack_size, 1)) AS reserved
    FROM orders draft CROSS JOIN order_items item ON item.order_id = draft.id
    WHERE draft.rowid IN (SELECT rowid FROM orders WHERE status = 'pending') AND draft.id <> ?
    GROUP BY item.product_id`,
    [excludeOrderId],
  );
  return new Map(rows.map((row) => [row.product_id, roundQty(row.reserved)]));
}

export async function reservedQty(db: AppDbTx, productId: string, excludeOrderId?: string): Promise<number> {
  return (await readReservations(db, excludeOrderId)).get(productId) ?? 0;
}

export async function availableQty(
  db: AppDbTx,
  productId: string,
  { today = todayKey(), excludeOrderId }: { today?: string; excludeOrderId?: string } = {},
): Promise<number> {
  const stock = await readProductStock(db, productId);
  return unreserved(stock, await reservedQty(db, productId, excludeOrderId), today);
}

/**
 * What can be sold, here and at the register: after overselling, lots can contain more than the stock. Below zero if
 * drafts have reserved more than there is.
 */
export function unreserved(stock: ProductStock, reserved: number, today: string): number {
  const left = stock.tracksBatches ? Math.min(sellable(stock, today), stock.onHand) : stock.onHand;
  return roundQty(left - reserved);
}
