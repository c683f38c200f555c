import type { AppDbTx } from '@/devicedb/AppDb';
import { roundQty } from '@/rules/roundQty';

import { readProductStock, sellable, todayKey, type ProductStock } from './lots';

/** What pending orders hold of each product: one read for many. An order that is being sold leaves itself out. */
export async function readReservations(db: AppDbTx, excludeOrderId = ''): Promise<ReadonlyMap<string, number>> {
  // From the few drafts down to their lines. The inner search for the drafts is answered by an index alone.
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
 * What can be sold, here and on the register: after overselling, lots can hold more than is on hand. Below zero when
 * drafts hold more than there is.
 */
export function unreserved(stock: ProductStock, reserved: number, today: string): number {
  const left = stock.tracksBatches ? Math.min(sellable(stock, today), stock.onHand) : stock.onHand;
  return roundQty(left - reserved);
}
