import { DAY } from '@/rules/businessTime';

import { fillShop } from './tools/fillShop';
import { measure, printRow } from './tools/measure';

const { api, db, file } = await fillShop({ products: 10_000 });

/** Reads the pages that contain the figures once each, without grouping, comparing or looking anything up. */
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
  const name = `dashboard of ${days} days`;
  const work = () => api.get('/dashboard', { params: { period: `${days}d` } });
  const floor = () => readPeriod(days, line.first);
  await comparePages(name, work, floor);
  await measure(name, { runs: 9, work, floor });
}

/**
 * Prints how many pages of the file are read, and so decrypted, when the dashboard is opened for the first time and
 * again.
 */
async function comparePages(name: string, work: () => Promise<unknown>, floor: () => Promise<unknown>) {
  const least = await countPages(floor, { afresh: true });
  // On a phone the database reads its files itself, so nothing can be counted.
  if (least === 0) return;
  printRow(`${name}, opened first`, await countPages(work, { afresh: true }), least, 'pages');
  // The numbers alternate between more and less.
  const again = [await countPages(work), await countPages(work)];
  printRow(`${name}, opened again`, Math.max(...again), least, 'pages');
}

async function countPages(work: () => Promise<unknown>, { afresh = false } = {}): Promise<number> {
  // As after a start, with no pages in memory.
  if (afresh) await db.exec('PRAGMA shrink_memory');
  const before = file.pagesRead;
  await work();
  return file.pagesRead - before;
}

function daysAgo(days: number): string {
  return new Date(Date.now() - days * DAY).toISOString();
}
