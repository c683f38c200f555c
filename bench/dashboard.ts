import { DAY } from '@/rules/businessTime';

import { fillShop } from './fillShop';
import { measure } from './measure';

const { api, db } = await fillShop({ products: 10_000 });

/** Reads the pages that hold the figures, each once: nothing is grouped, compared or looked up. */
async function readPeriod(days: number, firstLine: number) {
  await db.all('SELECT sum(total_amount) FROM pos_transactions WHERE transacted_at >= ?', [daysAgo(2 * days)]);
  await db.all('SELECT sum(line_total) FROM pos_transaction_items WHERE rowid >= ?', [firstLine]);
  await db.all('SELECT sum(total_amount - amount_paid) FROM orders');
  await db.all('SELECT sum(qty_on_hand) FROM inventory');
}

for (const days of [7, 30, 90]) {
  const [line = { first: 0 }] = await db.all<{ first: number }>(
    'SELECT min(rowid) AS first FROM pos_transaction_items WHERE created_at >= ?',
    [daysAgo(days)],
  );
  await measure(`dashboard of ${days} days`, {
    runs: 9,
    work: () => api.get('/dashboard', { params: { period: `${days}d` } }),
    floor: () => readPeriod(days, line.first),
  });
}

function daysAgo(days: number): string {
  return new Date(Date.now() - days * DAY).toISOString();
}
