import type { AppDbTx } from '@/devicedb/AppDb';

import { readProductStock, sellable, todayKey, type ProductStock } from './lots';

/**
 * The lines of pending orders, from the few drafts down to their lines. The inner search for the drafts is answered
 * by an index alone.
 */
const PENDING_LINES = `
  SELECT item.product_id, item.order_id, item.quantity * ifnull(item.pack_size, 1) AS qty
  FROM orders draft CROSS JOIN order_items item ON item.order_id = draft.id
  WHERE draft.rowid IN (SELECT rowid FROM orders WHERE status = 'pending')`;

/**
 * A sub-select with the base quantity that pending orders hold of the outer query's product. The drafts are read once
 * per statement, however many rows ask.
 */
export function reservedSql(productId: string): string {
  return `(
    WITH pending AS MATERIALIZED (${PENDING_LINES})
    SELECT ifnull(sum(qty), 0) FROM pending WHERE product_id = ${productId}
  )`;
}

/** What pending orders hold of each product, but for the one left out. */
export async function readReservations(db: AppDbTx, excludeOrderId = ''): Promise<ReadonlyMap<string, number>> {
  const rows = await db.all<{ product_id: string; reserved: number }>(
    `SELECT product_id, sum(qty) AS reserved FROM (${PENDING_LINES}) WHERE order_id <> ? GROUP BY product_id`,
    [excludeOrderId],
  );
  return new Map(rows.map((row) => [row.product_id, row.reserved]));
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

/** Below zero when drafts hold more than there is. */
export function unreserved(stock: ProductStock, reserved: number, today: string): number {
  return (stock.tracksBatches ? sellable(stock, today) : stock.onHand) - reserved;
}
