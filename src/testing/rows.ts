import type { AppDbTx } from '@/devicedb/AppDb';
import { insertRow } from '@/devicedb/rows';
import type { SqlValue } from '@/platform/database/driver';

/** A product with this much stock, whose id is also its name. */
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

/** A customer whose id is also their name. */
export async function addCustomer(db: AppDbTx, id: string, customer: Record<string, SqlValue> = {}): Promise<void> {
  const now = new Date().toISOString();
  await insertRow(db, 'customers', { id, name: id, created_at: now, updated_at: now, ...customer });
}

/** A lot whose id is also its number. Its stock is part of the product's. */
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

/** An order that reserves this much of a product until it is sold. Its customer has the order's id too. */
export async function addDraft(
  db: AppDbTx,
  id: string,
  productId: string,
  quantity: number,
  packSize = 1,
): Promise<void> {
  const now = new Date().toISOString();
  const dates = { order_date: now, created_at: now };
  const line = { product_id: productId, product_name: productId, tax_class: 'vatable', unit_price: 0, line_total: 0 };
  await addCustomer(db, id);
  await insertRow(db, 'orders', { id, customer_id: id, status: 'pending', subtotal: 0, total_amount: 0, ...dates });
  await insertRow(db, 'order_items', { id, order_id: id, ...line, quantity, pack_size: packSize });
}
