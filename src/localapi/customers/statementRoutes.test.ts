import { afterEach, beforeEach, expect, test } from 'vitest';

import { insertRow } from '@/devicedb/rows';
import type { CreditStatement, CustomerStatement } from '@/rules/records/CreditAccount';
import { addCustomer } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';

import { postEntryTx } from './arLedger';

const NOW = '2024-06-30T04:00:00.000Z';

let shop: Shop;
beforeEach(async () => {
  shop = await openShop({ at: NOW });
  await addCustomer(shop.db, 'ana', { name: 'Ana Cruz' });
});
afterEach(() => shop.close());

async function statement(params: object) {
  const { data } = await shop.api.get<CreditStatement>('/customers/ana/credit/statement', { params });
  const { opening_balance: opening, closing_balance: closing, summary, entries } = data;
  const { total_charges: charges, total_payments: payments } = summary;
  expect(opening + charges - payments).toBe(closing);
  return { opening, closing, charges, payments, balances: entries.map((entry) => entry.running_balance) };
}

test('a statement adds up in the order of its dates, whenever its entries were posted', async () => {
  const post = (transactionDate: string, amounts: { debit?: number; credit?: number }) =>
    shop.db.transaction((tx) =>
      postEntryTx(tx, { customerId: 'ana', entryType: 'adjustment', transactionDate, ...amounts }),
    );
  await post('2024-05-10T04:00:00.000Z', { debit: 50_000 });
  // The first minutes of 1 May in the shop.
  await post('2024-04-30T16:05:00.000Z', { debit: 7000 });
  await post('2024-04-01T04:00:00.000Z', { debit: 10_000 });
  await post('2024-06-01T04:00:00.000Z', { credit: 60_000 });
  await post('2024-05-31T04:00:00.000Z', { credit: 3000 });

  const may = { opening: 100, closing: 640, charges: 570, payments: 30, balances: [170, 670, 640] };
  expect(await statement({ from: '2024-05-01', to: '2024-05-31T23:00' })).toEqual(may);
  const all = { opening: 0, closing: 40, charges: 670, payments: 630, balances: [100, 170, 670, 640, 40] };
  expect(await statement({ from: '', to: '2024-02-31' })).toEqual(all);
  expect(await statement({ from: '2024-07-01' })).toMatchObject({ opening: 40, closing: 40, balances: [] });
  const { data } = await shop.api.get('/customers/ana/credit');
  expect(data.recent_entries.map((entry: { running_balance: number }) => entry.running_balance)).toEqual([
    40, 640, 670, 170, 100,
  ]);
});

test('the statement of account names the customer, what was ordered and what was paid', async () => {
  const order = { customer_id: 'ana', subtotal: 10_000, total_amount: 10_000, created_at: NOW };
  for (const [id, status, date, paid] of [
    ['later', 'confirmed', '2024-06-02', 2500],
    ['draft', 'pending', '2024-06-01', 0],
    ['void', 'cancelled', '2024-05-02', 0],
    ['first', 'delivered', '2024-05-01', 10_000],
  ] as const) {
    await insertRow(shop.db, 'orders', { ...order, id, order_no: id, status, order_date: date, amount_paid: paid });
  }
  for (const [id, status, date] of [
    ['p2', 'completed', '2024-06-02'],
    ['p1', 'completed', '2024-05-02'],
    ['p0', 'void', '2024-05-01'],
  ] as const) {
    const dates = { paid_at: date, created_at: date };
    await insertRow(shop.db, 'payments', {
      id,
      payment_no: id,
      customer_id: 'ana',
      amount: 1250,
      method: 'cash',
      status,
      ...dates,
    });
  }
  const { data } = await shop.api.get<CustomerStatement>('/customers/ana/statement');
  expect(data).toMatchObject({
    customer: { first_name: 'Ana', last_name: 'Cruz', company_name: null },
    total_invoiced: 200,
    total_paid: 125,
    balance: 0,
    payments: [
      { id: 'p1', payment_no: 'p1', payment_date: '2024-05-02', amount: 12.5, status: 'completed' },
      { id: 'p2' },
    ],
  });
  expect(data.invoices.map(({ invoice_no: number, status, amount_due: due }) => [number, status, due])).toEqual([
    ['first', 'paid', 0],
    ['void', 'void', 0],
    ['later', 'partial', 75],
  ]);
});
