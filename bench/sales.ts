import { newId } from '@/rules/newId';

import { fillShop } from './tools/fillShop';
import { measure } from './tools/measure';
import { goodsInStock, readGoodsBare, takeGoodsBare } from './tools/soldGoods';

const { api, db } = await fillShop({ products: 10_000 });

const nextGoods = await goodsInStock(db);

async function sell() {
  await api.post('/pos/transactions', {
    session_id: 'shift-364',
    items: nextGoods().map((id) => ({ product_id: id, quantity: 1, unit_price: 10 })),
    payments: [{ payment_method_id: 'pm_cash', amount: 100 }],
  });
}

/** The same rows read and written, with one statement for each table. */
async function sellBare() {
  const goods = JSON.stringify(nextGoods());
  const id = newId();
  const now = new Date().toISOString();
  await db.transaction(async (tx) => {
    await tx.all("SELECT * FROM shifts WHERE id = 'shift-364'");
    await tx.all('SELECT * FROM price_levels');
    await tx.all('SELECT * FROM discount_types');
    await tx.all('SELECT * FROM payment_methods');
    await tx.all("SELECT * FROM kv WHERE key IN ('seq:SI', 'tenant_preferences')");
    await tx.all('SELECT * FROM product_prices WHERE product_id IN (SELECT value FROM json_each(?))', [goods]);
    await readGoodsBare(tx, goods);
    await tx.run("INSERT INTO kv VALUES ('seq:SI', 1) ON CONFLICT DO UPDATE SET value = value + 1");
    await tx.run(
      `INSERT INTO pos_transactions (id, transaction_no, transacted_at, created_at, shift_id, total_amount)
      VALUES (?, 'SI-1', ?, ?, 'shift-364', 10000)`,
      [id, now, now],
    );
    await tx.run(
      `INSERT INTO pos_transaction_items (
        id, transaction_id, product_id, product_name, quantity, unit_price, line_total, created_at
      ) SELECT hex(randomblob(16)), ?, id, name, 1, 1000, 1000, ? FROM products
      WHERE id IN (SELECT value FROM json_each(?))`,
      [id, now, goods],
    );
    await tx.run(
      "INSERT INTO pos_payments (id, transaction_id, method, amount, created_at) VALUES (?, ?, 'cash', 0, ?)",
      [newId(), id, now],
    );
    await takeGoodsBare(tx, goods, id, now);
  });
  await db.all('SELECT * FROM pos_transactions WHERE id = ?', [id]);
  await db.all('SELECT * FROM pos_transaction_items WHERE transaction_id = ?', [id]);
  await db.all('SELECT * FROM pos_payments WHERE transaction_id = ?', [id]);
}

await measure('sale of 10 lines', { work: sell, floor: sellBare, runs: 100 });

async function listBare(table: string, instant: string, lines: string[], since: string) {
  await db.all(`SELECT count(*) FROM ${table} WHERE ${instant} >= ?`, [since]);
  const page = await db.all<{ id: string }>(
    `SELECT * FROM ${table} WHERE ${instant} >= ? ORDER BY ${instant} DESC LIMIT 25`,
    [since],
  );
  const ids = JSON.stringify(page.map(({ id }) => id));
  for (const line of lines) await db.all(`SELECT * FROM ${line} IN (SELECT value FROM json_each(?))`, [ids]);
}

const SALE_LINES = 'pos_transaction_items WHERE transaction_id';
const PAYMENTS = 'pos_payments WHERE transaction_id';
const today = new Date().toISOString().slice(0, 10);
for (const [days, from] of [
  ['today', today],
  ['a year', ''],
] as const) {
  const params = { per_page: 25, from };
  await measure(`sales of ${days}`, {
    work: () => api.get('/pos/transactions', { params }),
    floor: () => listBare('pos_transactions', 'transacted_at', [SALE_LINES, PAYMENTS], from),
  });
  await measure(`sales and orders of ${days}`, {
    work: () => api.get('/reports/sales/transactions', { params }),
    async floor() {
      await listBare('pos_transactions', 'transacted_at', [SALE_LINES], from);
      await listBare('orders', 'order_date', ['order_items WHERE order_id'], from);
    },
  });
}

const search = 'SI-012345';
const passOver = (table: string, number: string) =>
  db.all(`SELECT count(*) FROM ${table} WHERE ${number} LIKE ?`, [`%${search}%`]);
await measure('a number among all sales', {
  work: () => api.get('/pos/transactions', { params: { search } }),
  floor: () => passOver('pos_transactions', 'transaction_no'),
});
await measure('a number among all sales and orders', {
  work: () => api.get('/reports/sales/transactions', { params: { search } }),
  async floor() {
    await passOver('pos_transactions', 'transaction_no');
    await passOver('orders', 'order_no');
  },
});
