import { newId } from '@/rules/newId';

import { fillShop } from './tools/fillShop';
import { measure } from './tools/measure';
import { goodsInStock, readGoodsBare, takeGoodsBare } from './tools/soldGoods';

const { api, db } = await fillShop({ products: 10_000 });
const nextGoods = await goodsInStock(db);
const [customer = { id: '' }] = await db.all<{ id: string }>('SELECT id FROM customers LIMIT 1 OFFSET 1000');

async function complete() {
  await api.post(
    '/orders/complete',
    {
      customer_id: customer.id,
      items: nextGoods().map((id) => ({ product_id: id, quantity: 1, unit_price: 10 })),
    },
    { headers: { 'Idempotency-Key': newId() } },
  );
}

/** The same rows read and written, with one statement for each table. */
async function completeBare() {
  const goods = JSON.stringify(nextGoods());
  const id = newId();
  const now = new Date().toISOString();
  await db.transaction(async (tx) => {
    await tx.all('SELECT * FROM orders WHERE id = ?', [id]);
    await tx.all('SELECT * FROM customers WHERE id = ?', [customer.id]);
    await tx.all('SELECT * FROM discount_types');
    await tx.all("SELECT * FROM shifts WHERE status = 'open'");
    await tx.all("SELECT * FROM kv WHERE key IN ('seq:SO', 'seq:ARL', 'tenant_preferences', 'loyalty_config')");
    await readGoodsBare(tx, goods);
    await tx.run("INSERT INTO kv VALUES ('seq:SO', 1), ('seq:ARL', 1) ON CONFLICT DO UPDATE SET value = value + 1");
    await tx.run(
      `INSERT INTO orders (id, order_no, customer_id, status, order_date, due_date, subtotal, total_amount, created_at)
      VALUES (?, 'SO-1', ?, 'confirmed', ?, ?, 10000, 10000, ?)`,
      [id, customer.id, now, now, now],
    );
    await tx.run(
      `INSERT INTO order_items (
        id, order_id, product_id, product_name, tax_class, quantity, unit_price, line_total
      ) SELECT hex(randomblob(16)), ?, id, name, tax_class, 1, 1000, 1000 FROM products
      WHERE id IN (SELECT value FROM json_each(?))`,
      [id, goods],
    );
    await takeGoodsBare(tx, goods, id, now);
    await tx.run(
      `INSERT INTO customer_ar_ledger (
        id, customer_id, entry_type, entry_no, debit, running_balance, reference_type, reference_id, transaction_date,
        created_at
      ) VALUES (?, ?, 'charge', 'ARL-1', 10000, 0, 'order', ?, ?, ?)`,
      [newId(), customer.id, id, now, now],
    );
    await tx.run('UPDATE customers SET current_balance = current_balance + 10000, updated_at = ? WHERE id = ?', [
      now,
      customer.id,
    ]);
  });
}

await measure('order of 10 lines', { work: complete, floor: completeBare, runs: 100 });

for (const [name, params, where] of [
  ['orders, one page', {}, 'TRUE'],
  ['orders, page 400', { page: 400 }, 'TRUE'],
  ['drafts', { status: 'pending' }, "status = 'pending'"],
  ['orders of one customer', { customer_id: customer.id }, `customer_id = '${customer.id}'`],
] as const) {
  const found = where === 'TRUE' ? where : `rowid IN (SELECT rowid FROM orders WHERE ${where})`;
  const skipped = 'page' in params ? (params.page - 1) * 25 : 0;
  await measure(name, {
    work: () => api.get('/orders', { params }),
    async floor() {
      await db.all(`SELECT count(*) FROM orders WHERE ${where}`);
      const page = await db.all<{ id: string }>(
        `SELECT * FROM orders WHERE ${found} ORDER BY order_date DESC LIMIT 25 OFFSET ${skipped}`,
      );
      const ids = JSON.stringify(page.map(({ id }) => id));
      await db.all('SELECT * FROM order_items WHERE order_id IN (SELECT value FROM json_each(?))', [ids]);
    },
  });
}

const [search, pattern] = ['SO-012345', '%SO-012345%'];
await measure('a number among all orders', {
  work: () => api.get('/orders', { params: { search } }),
  floor: () => db.all('SELECT count(*) FROM orders WHERE order_no LIKE ?', [pattern]),
});
