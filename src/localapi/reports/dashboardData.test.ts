import { afterEach, beforeEach, expect, test } from 'vitest';

import { insertRow } from '@/devicedb/rows';
import { addExpense, addPayment, addSale, addSaleLine } from '@/testing/documents';
import { addCustomer, addProduct } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';

import { getDashboardData } from './dashboardData';

/** Noon of a Monday. */
const NOW = '2026-03-02T04:00:00.000Z';
const TODAY = '2026-03-01T16:00:00.000Z';
const YESTERDAY = '2026-02-28T16:00:00.000Z';

let shop: Shop;
beforeEach(async () => {
  shop = await openShop({ at: NOW });
});
afterEach(() => shop.close());

/** The same time of day, days ago. */
function ago(days: number): string {
  return new Date(Date.parse(NOW) - days * 86_400_000).toISOString();
}

async function moveOut(product: string, sale: string, qty: number, unitCost: number, at = NOW) {
  await insertRow(shop.db, 'inventory_transactions', {
    id: `${sale} ${product}`,
    product_id: product,
    type: 'sale',
    qty: -qty,
    unit_cost: unitCost,
    qty_before: 0,
    qty_after: 0,
    reference_type: 'pos_transaction',
    reference_id: sale,
    transacted_at: at,
  });
}

async function tender(sale: string, method: string, amount: number) {
  const id = `${sale} ${method}`;
  await insertRow(shop.db, 'pos_payments', { id, transaction_id: sale, method, amount, created_at: NOW });
}

async function post(customer: string, type: string, entry: Record<string, string | number>) {
  const row = {
    customer_id: customer,
    entry_type: type,
    running_balance: 0,
    transaction_date: ago(20),
    created_at: NOW,
  };
  const count = await shop.db.all('SELECT 1 FROM customer_ar_ledger');
  await insertRow(shop.db, 'customer_ar_ledger', { id: `entry ${count.length}`, ...row, ...entry });
}

async function fillStock() {
  const old = { created_at: ago(40) };
  await addProduct(shop.db, 'Soap', { onHand: 10, avgCost: 500 });
  await addProduct(shop.db, 'Rice', { onHand: 10, avgCost: 1000, reorderPoint: 10 });
  await addProduct(shop.db, 'Gas', { reorderPoint: 10 });
  await addProduct(shop.db, 'Oil', { onHand: -3, avgCost: 200 });
  await addProduct(shop.db, 'Lamp', { onHand: 2, avgCost: 30_000, ...old });
  await addProduct(shop.db, 'Candle', { onHand: 1, avgCost: 100, reorderPoint: 5, ...old });
  await addProduct(shop.db, 'Delivery', { is_trackable: 0 });
  await addSale(shop.db, 'long ago', ago(35), 0);
  await moveOut('Lamp', 'long ago', 1, 30_000, ago(35));
}

async function sellAndSpend() {
  await addSale(shop.db, '1', '2026-03-02T01:10:00.000Z', 20_000);
  await addSaleLine(shop.db, '1', 'Soap', 2, 15_000, { pack_size: 6 });
  await addSaleLine(shop.db, '1', 'Delivery', 1, 5000);
  await moveOut('Soap', '1', 12, 500);
  await addSale(shop.db, '2', '2026-03-02T01:50:00.000Z', 10_000, {
    amount_charged_to_account: 4000,
    customer_id: 'Ana',
  });
  await addSaleLine(shop.db, '2', 'Soap', 2, 10_000);
  await moveOut('Soap', '2', 2, 500);
  await addSale(shop.db, '3', '2026-03-02T03:00:00.000Z', 6000);
  await addSaleLine(shop.db, '3', 'Gas', 4, 6000);
  await moveOut('Gas', '3', 4, 750);
  await tender('3', 'cash', 1000);
  await tender('3', 'ewallet', 5000);
  await addSale(shop.db, '4', '2026-03-02T03:20:00.000Z', 4000);
  await tender('4', 'bank', 4000);
  await addSale(shop.db, 'void', '2026-03-02T03:30:00.000Z', 99_000, { status: 'voided' });
  await moveOut('Rice', 'void', 1, 1000);

  await addSale(shop.db, 'yesterday', ago(1), 10_000);
  await addSale(shop.db, 'later yesterday', '2026-03-01T04:00:00.001Z', 7000);
  await addSale(shop.db, 'on Wednesday', ago(5), 9000);
  await addSale(shop.db, 'last Monday', '2026-02-23T15:59:59.999Z', 10_000);
  await moveOut('Rice', 'last Monday', 5, 1000, '2026-02-23T15:59:59.999Z');

  for (const [name, total] of [
    ['Fares', 14_000],
    ['Ice', 7000],
    ['Bags', 5000],
    ['Tips', 1500],
    ['Ink', 500],
  ] as const) {
    await insertRow(shop.db, 'expense_categories', { id: name, name });
    await addExpense(shop.db, name, TODAY, total, { category_id: name });
  }
  await addExpense(shop.db, 'Coffee', TODAY, 3000);
  await addExpense(shop.db, 'void', TODAY, 99_000, { status: 'voided' });
  await addExpense(shop.db, 'Rent', YESTERDAY, 30_000);
}

async function lend() {
  await addCustomer(shop.db, 'Ana', { current_balance: 5000, credit_limit: 4500 });
  await post('Ana', 'charge', { debit: 6000, due_date: ago(10) });
  await post('Ana', 'charge', { debit: 4000, due_date: ago(-30) });
  await post('Ana', 'payment', { credit: 5000, transaction_date: ago(0), reference_id: 'PAY-1' });
  await addPayment(shop.db, 'PAY-1', ago(0), 5000);
  await addCustomer(shop.db, 'Ben', { current_balance: 3000 });
  await post('Ben', 'charge', { debit: 3000, due_date: ago(1) });
  await addCustomer(shop.db, 'Cora', { current_balance: 2000 });
  await post('Cora', 'charge', { debit: 2000, transaction_date: NOW });
  await addCustomer(shop.db, 'Dan', { current_balance: 7000, credit_limit: 7000 });
  await post('Dan', 'charge', { debit: 7000, due_date: ago(-2.5) });
  // More was paid than the account can tell of.
  await addCustomer(shop.db, 'Eve', { current_balance: 100 });
  await post('Eve', 'charge', { debit: 800 });
  await post('Eve', 'credit_note', { credit: 900 });
  await addCustomer(shop.db, 'Fe');
  await addPayment(shop.db, 'PAY-2', ago(0), 9900, { status: 'void', customer_id: 'Fe' });
  await post('Fe', 'payment', { credit: 9900, transaction_date: ago(0), reference_id: 'PAY-2' });
  await post('Fe', 'reversal', { debit: 9900, transaction_date: ago(0), reference_id: 'PAY-2' });
}

test('the figures of a Monday at noon', async () => {
  for (const [id, status, opened_at] of [
    ['today', 'open', '2026-03-02T00:00:00.000Z'],
    ['before', 'closed', '2026-03-02T01:00:00.000Z'],
  ] as const) {
    await insertRow(shop.db, 'shifts', { id, status, opened_at, created_at: opened_at });
  }
  await fillStock();
  await lend();
  await sellAndSpend();

  const debtor = { creditLimit: null, overLimit: false, lastPaymentAt: null };
  expect(await getDashboardData(shop.db)).toEqual({
    asOf: NOW,
    // The delivery has a price and no cost.
    partial: true,
    range: '7d',
    store: { openedAt: '2026-03-02T00:00:00.000Z' },
    // 360 taken and 50 collected, less 310. By noon yesterday it was 100 less 300.
    cash: { cashInToday: 10_000, salesToday: 40_000, expensesToday: 31_000, deltaVsYesterday: 1.5 },
    // The goods had cost 100 today, and 50 of the 100 of last Monday.
    profit: { grossProfit: 30_000, margin: 0.75, marginDeltaPoints: 25 },
    ar: {
      arTotal: 17_100,
      customerCount: 5,
      overdueCount: 2,
      aging: { current: 13_000, d1_7: 3000, d8plus: 1000 },
      overdue: 4000,
      topDebtors: [
        {
          customerId: 'Ana',
          name: 'Ana',
          balance: 5000,
          daysLate: 10,
          dueInDays: null,
          creditLimit: 4500,
          overLimit: true,
          lastPaymentAt: NOW,
        },
        { customerId: 'Ben', name: 'Ben', balance: 3000, daysLate: 1, dueInDays: null, ...debtor },
        { customerId: 'Cora', name: 'Cora', balance: 2000, daysLate: 0, dueInDays: 0, ...debtor },
      ],
    },
    expenses: [
      { category: 'Fares', amount: 14_000 },
      { category: 'Ice', amount: 7000 },
      { category: 'Bags', amount: 5000 },
      { category: 'Uncategorized', amount: 3000 },
      { category: 'Other', amount: 2000 },
    ],
    inventory: {
      stockValue: 74_500,
      outOfStockCount: 2,
      lowStockCount: 3,
      deadStock: { count: 2, valueAtCost: 60_100 },
      attention: [
        { productId: 'Gas', name: 'Gas', state: 'out', qty: 0 },
        { productId: 'Oil', name: 'Oil', state: 'out', qty: -3 },
        { productId: 'Soap', name: 'Soap', state: 'low', qty: 10, units7d: 14, daysOfCover: 5 },
        { productId: 'Candle', name: 'Candle', state: 'low', qty: 1, units7d: 0 },
        { productId: 'Rice', name: 'Rice', state: 'low', qty: 10, units7d: 0 },
      ],
      fastMovers: [
        { productId: 'Soap', name: 'Soap', units: 14 },
        { productId: 'Gas', name: 'Gas', units: 4 },
      ],
    },
    // Two sales between 9 and 10, and two between 11 and 12.
    activity: { txnCount: 4, txnDelta: 3, avgBasket: 10_000, peakHour: { hourStart: 11, count: 2, value: 10_000 } },
    trend: [
      { date: '2026-02-24', net: 0 },
      { date: '2026-02-25', net: 9000 },
      { date: '2026-02-26', net: 0 },
      { date: '2026-02-27', net: 0 },
      { date: '2026-02-28', net: 0 },
      { date: '2026-03-01', net: -13_000 },
      { date: '2026-03-02', net: 9000 },
    ],
    bestDay: { date: '2026-02-25', net: 9000 },
    monthToDate: { sales: 57_000, expenses: 61_000, netCash: -3000, utangCollected: 5000 },
    weekly: [
      { day: '2026-02-24', expenses: 0 },
      { day: '2026-02-25', expenses: 0 },
      { day: '2026-02-26', expenses: 0 },
      { day: '2026-02-27', expenses: 0 },
      { day: '2026-02-28', expenses: 0 },
      { day: '2026-03-01', expenses: 30_000 },
      { day: '2026-03-02', expenses: 31_000 },
    ],
    recentSales: [
      { id: '4', no: '4', at: '2026-03-02T03:20:00.000Z', method: 'cash', amount: 4000, items: 0, customerId: null },
      { id: '3', no: '3', at: '2026-03-02T03:00:00.000Z', method: 'ewallet', amount: 6000, items: 1, customerId: null },
      {
        id: '2',
        no: '2',
        at: '2026-03-02T01:50:00.000Z',
        method: 'utang',
        amount: 10_000,
        items: 1,
        customerId: 'Ana',
      },
    ],
    // Gas, Oil and Ana.
    alertCount: 3,
  });
});

test('a new shop has no margin, no peak and no better day', async () => {
  const data = await getDashboardData(shop.db, '30d');
  expect(data).toMatchObject({
    partial: false,
    store: { openedAt: null },
    cash: { cashInToday: 0, deltaVsYesterday: null },
    profit: { grossProfit: 0, margin: null, marginDeltaPoints: null },
    ar: { arTotal: 0, topDebtors: [] },
    expenses: [],
    activity: { txnCount: 0, avgBasket: null, peakHour: null },
    bestDay: { date: '2026-02-01', net: 0 },
    recentSales: [],
    alertCount: 0,
  });
  expect(data.trend).toHaveLength(30);
});

test.each([
  [7, ['Lamp', 'Soap']],
  [4, ['Lamp']],
])('stock that should last %i days', async (days, attention) => {
  await addProduct(shop.db, 'Soap', { onHand: 10 });
  await addProduct(shop.db, 'Lamp', { onHand: 0 });
  await addSale(shop.db, 'sale', ago(7), 0);
  await addSaleLine(shop.db, 'sale', 'Soap', 14, 0);
  const { inventory } = await getDashboardData(shop.db, '7d', new Date(NOW), days);
  expect(inventory.attention.map(({ name }) => name)).toEqual(attention);
});

test('idle stock is told with the days since its last sale', async () => {
  await fillStock();
  await shop.db.run("UPDATE products SET is_active = 0 WHERE id IN ('Gas', 'Oil', 'Rice')");
  const { inventory } = await getDashboardData(shop.db);
  expect(inventory.attention).toEqual([
    { productId: 'Candle', name: 'Candle', state: 'low', qty: 1, units7d: 0 },
    { productId: 'Candle', name: 'Candle', state: 'dead', qty: 1, valueAtCost: 100 },
    { productId: 'Lamp', name: 'Lamp', state: 'dead', qty: 2, valueAtCost: 60_000, daysSinceLastSale: 35 },
  ]);
});
