import type { AppDb, AppDbTx } from '@/devicedb/AppDb';

const LINES = 10;

/** The ids of ten products in stock, different ones each time. Every fifth has lots. */
export async function goodsInStock(db: AppDb): Promise<() => string[]> {
  const stocked = await db.all<{ id: string }>(
    'SELECT products.id FROM products JOIN inventory ON product_id = products.id WHERE qty_on_hand > 200 ORDER BY 1',
  );
  let sold = 0;
  return () => {
    sold = (sold + LINES) % (stocked.length - LINES);
    return stocked.slice(sold, sold + LINES).map(({ id }) => id);
  };
}

const IS_SOLD = 'product_id IN (SELECT value FROM json_each(?))';

/** Reads what a document's goods are priced and taken from, with one statement for each table. */
export async function readGoodsBare(tx: AppDbTx, goods: string): Promise<void> {
  await tx.all('SELECT * FROM products WHERE id IN (SELECT value FROM json_each(?))', [goods]);
  for (const table of ['product_uoms', 'inventory', 'product_batches']) {
    await tx.all(`SELECT * FROM ${table} WHERE ${IS_SOLD}`, [goods]);
  }
  await tx.all(
    `SELECT * FROM orders CROSS JOIN order_items ON order_id = orders.id
    WHERE orders.rowid IN (SELECT rowid FROM orders WHERE status = 'pending')`,
  );
}

/** Takes one of each product, with one statement for each table. */
export async function takeGoodsBare(tx: AppDbTx, goods: string, documentId: string, at: string): Promise<void> {
  await tx.run(
    `INSERT INTO inventory_transactions (
      id, product_id, type, qty, qty_before, qty_after, reference_type, reference_id, batch_id, transacted_at
    ) SELECT hex(randomblob(16)), product_id, 'sale', -1, qty_on_hand, qty_on_hand - 1, 'pos_transaction', ?,
      (SELECT id FROM product_batches lots WHERE lots.product_id = inventory.product_id), ?
    FROM inventory WHERE ${IS_SOLD}`,
    [documentId, at, goods],
  );
  await tx.run(`UPDATE inventory SET qty_on_hand = qty_on_hand - 1, updated_at = ? WHERE ${IS_SOLD}`, [at, goods]);
  await tx.run(`UPDATE product_batches SET qty_remaining = qty_remaining - 1 WHERE ${IS_SOLD}`, [goods]);
}
