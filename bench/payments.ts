import { fillShop } from './tools/fillShop';
import { measure } from './tools/measure';

const { api, db } = await fillShop({ sales: 1000 });
const [payer = { id: '' }] = await db.all<{ id: string }>(
  'SELECT customer_id AS id FROM payments GROUP BY customer_id ORDER BY count(*) DESC LIMIT 1',
);

for (const [name, params, where] of [
  ['payments, one page', {}, 'TRUE'],
  ['payments, page 400', { page: 400 }, 'TRUE'],
  ['payments of one customer', { customer_id: payer.id }, `customer_id = '${payer.id}'`],
] as const) {
  const skipped = 'page' in params ? (params.page - 1) * 20 : 0;
  await measure(name, {
    work: () => api.get('/payments/collections', { params }),
    async floor() {
      await db.all(`SELECT count(*) FROM payments WHERE ${where}`);
      const page = await db.all<{ id: string }>(
        `SELECT * FROM payments WHERE ${where} ORDER BY paid_at DESC LIMIT 20 OFFSET ${skipped}`,
      );
      const ids = JSON.stringify(page.map(({ id }) => id));
      await db.all('SELECT * FROM payment_allocations WHERE payment_id IN (SELECT value FROM json_each(?))', [ids]);
    },
  });
}
