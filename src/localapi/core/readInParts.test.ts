import { afterEach, beforeEach, expect, test, vi } from 'vitest';

import { insertRow, saveRow } from '@/devicedb/rows';
import { addOrder, addSale } from '@/testing/documents';
import { addCustomer } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';

const NOW = '2026-03-02T04:00:00.000Z';

let shop: Shop;
beforeEach(async () => {
  shop = await openShop({ at: NOW });
});
afterEach(async () => {
  vi.restoreAllMocks();
  await shop.close();
});

const EARLIER = '2026-02-20T04:00:00.000Z';

/** What the api answers when something is written after it has read the first part, which this SQL belongs to. */
async function readAround(write: () => Promise<void>, path: string, params = {}, first = /^SELECT json_group_array/) {
  const { db } = shop;
  const read = db.all.bind(db);
  let written: Promise<void> | undefined;
  vi.spyOn(db, 'all').mockImplementation(async <T>(...[sql, values]: Parameters<typeof read>) => {
    if (written || !first.test(sql)) {
      await written;
      return read<T>(sql, values);
    }
    const part = read<T>(sql, values);
    written = part.then(write);
    return part;
  });
  const { data } = await shop.api.get(path, { params });
  expect(written).toBeDefined();
  return data;
}

async function owe(no: string, total: number, at = NOW) {
  await addOrder(shop.db, no, at, total);
  const entry = { customer_id: 'Ana', entry_type: 'charge', running_balance: 0, created_at: at };
  await insertRow(shop.db, 'customer_ar_ledger', {
    id: no,
    debit: total,
    transaction_date: at,
    ...entry,
  });
  await shop.db.run("UPDATE customers SET current_balance = current_balance + ? WHERE id = 'Ana'", [total]);
}

/** In two parts, because so many rows lie between them. */
async function oweTwice() {
  await addCustomer(shop.db, 'Ana');
  await owe('first', 10_000, EARLIER);
  const between = [JSON.stringify(Array(5000).fill('2026-02-25T04:00:00.000Z'))];
  await shop.db.run(
    `INSERT INTO orders (id, customer_id, order_date, created_at, subtotal, total_amount)
    SELECT key, 'Ana', value, value, 0, 0 FROM json_each(?)`,
    between,
  );
  await shop.db.run(
    `INSERT INTO customer_ar_ledger (id, customer_id, entry_type, running_balance, transaction_date, created_at)
    SELECT key, 'Ana', 'charge', 0, value, value FROM json_each(?)`,
    between,
  );
  await owe('second', 15_000);
  await owe('last', 5000);
}

async function pay(no: string, total: number) {
  await saveRow(shop.db, 'orders', no, { amount_paid: total });
  const entry = { customer_id: 'Ana', entry_type: 'payment', running_balance: 0, created_at: NOW };
  await insertRow(shop.db, 'customer_ar_ledger', { id: 'paid', credit: total, transaction_date: NOW, ...entry });
  await shop.db.run("UPDATE customers SET current_balance = current_balance - ? WHERE id = 'Ana'", [total]);
}

test('an order without a readable date is found, and still owed', async () => {
  await addCustomer(shop.db, 'Ana');
  await owe('no date', 10_000, 'unknown');
  const { data: found } = await shop.api.get('/orders', { params: { search: 'no d' } });
  expect(found.data).toMatchObject([{ id: 'no date' }]);
  const { data: aging } = await shop.api.get('/reports/aging/invoices');
  expect(aging.data).toMatchObject([{ id: 'no date', outstanding: 100 }]);
  const { data: dashboard } = await shop.api.get('/dashboard');
  expect(dashboard.outstanding_ar.aging[0]).toEqual({ label: 'Current', amount: 100 });
});

test.each([
  ['a payment', () => pay('first', 10_000), 200],
  ['an order', () => owe('new', 5000), 350],
])('what customers owe adds up when %s is recorded between two parts', async (_, write, total) => {
  await oweTwice();
  expect(await readAround(write, '/reports/customers/balances/summary')).toMatchObject({
    total_outstanding: total,
    buckets: { current: total },
  });
});

test.each([
  ['a payment', () => pay('first', 10_000), 200, 2],
  ['an order', () => owe('new', 5000), 350, 4],
])('orders are aged as they stand when %s is recorded between two parts', async (_, write, amount, count) => {
  await oweTwice();
  const aging = await readAround(write, '/reports/aging/summary');
  expect(aging).toMatchObject({ current: { amount, count }, total: { amount, count } });
});

async function sellAndVoid() {
  await addSale(shop.db, 'S-4', NOW, 100);
  await saveRow(shop.db, 'pos_transactions', 'S-1', { status: 'voided' });
}

test('a search shows each sale once when others are made and voided between its parts', async () => {
  await addSale(shop.db, 'S-1', EARLIER, 100, { rowid: 3000 });
  await addSale(shop.db, 'S-2', NOW, 100, { rowid: 1000 });
  await addSale(shop.db, 'S-3', NOW, 100, { rowid: 5000 });
  const page = await readAround(sellAndVoid, '/pos/transactions', { search: 'S-' });
  expect(page.data.map(({ id }: { id: string }) => id)).toEqual(['S-4', 'S-3', 'S-2', 'S-1']);
  expect(page.total).toBe(4);
});

test('a printed report adds up when a sale is made while it is read', async () => {
  await addSale(shop.db, 'S-2', '2026-01-05T04:00:00.000Z', 100);
  const sell = () => addSale(shop.db, 'S-4', NOW, 300);
  const days = { from: '2026-01-01', to: '2026-03-02' };
  const { summary, transactions } = await readAround(sell, '/reports/sales/print-data', days, /'pos' AS source_type/);
  expect(summary.breakdown.pos).toBe(4);
  expect(transactions).toHaveLength(2);
});
