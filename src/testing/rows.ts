import type { AppDbTx } from '@/devicedb/AppDb';
import { insertRow } from '@/devicedb/rows';
import type { SqlValue } from '@/platform/database/driver';

/** A product whose id serves as its name too, with this much on hand. */
export async function addProduct(
  db: AppDbTx,
  id: string,
  { onHand = 0, avgCost = 0, reorderPoint = 0, ...product }: Record<string, SqlValue> = {},
): Promise<void> {
  const now = new Date().toISOString();
  await insertRow(db, 'products', { id, name: id, created_at: now, updated_at: now, ...product });
  await insertRow(db, 'inventory', {
    product_id: id,
    qty_on_hand: onHand,
    avg_cost: avgCost,
    reorder_point: reorderPoint,
    updated_at: now,
  });
}

/** A lot whose id serves as its number too. Its stock is part of what the product has on hand. */
export async function addLot(
  db: AppDbTx,
  id: string,
  productId: string,
  qty: number,
  lot: Record<string, SqlValue> = {},
): Promise<void> {
  await insertRow(db, 'product_batches', {
    id,
    product_id: productId,
    lot_no: id,
    qty_remaining: qty,
    received_at: new Date().toISOString(),
    ...lot,
  });
}
