import { soldLinesSql } from '@/localapi/stock/soldLines';
import { DAY } from '@/rules/businessTime';

import { fillShop } from './fillShop';
import { measure } from './measure';

const { api, db } = await fillShop({ products: 10_000 });

/** Reads what the figures are made of, as fast as it can be read: nothing is grouped, compared or looked up. */
async function readPeriod(days: number) {
  const lines = soldLinesSql('transacted_at >= ?1');
  await db.all('SELECT sum(total_amount) FROM pos_transactions WHERE transacted_at >= ?', [daysAgo(2 * days)]);
  await db.all(`SELECT sum(line_total) FROM ${lines}`, [daysAgo(days)]);
  await db.all(`SELECT sum(quantity) FROM ${lines}`, [daysAgo(7)]);
  await db.all('SELECT sum(total_amount - amount_paid) FROM orders');
  await db.all('SELECT sum(qty_on_hand) FROM inventory');
}

for (const days of [7, 30, 90]) {
  await measure(`dashboard of ${days} days`, {
    runs: 9,
    work: () => api.get('/dashboard', { params: { period: `${days}d` } }),
    floor: () => readPeriod(days),
  });
}

function daysAgo(days: number): string {
  return new Date(Date.now() - days * DAY).toISOString();
}
