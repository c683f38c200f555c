import { afterEach, beforeEach, expect, test } from 'vitest';

import { addExpense, addOrder, addPayment, addSale } from '@/testing/documents';
import { addCustomer } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';

import {
  fetchAgingInvoices,
  fetchArPayments,
  fetchBalanceRows,
  fetchDiscountReport,
  fetchExpenseRows,
  fetchExpiryRows,
  fetchSalesChart,
  fetchStockRows,
  reportPage,
} from './reportRows';
import {
  fetchAgingReport,
  fetchBalanceSummary,
  fetchExpenseReport,
  fetchInventorySummary,
  fetchSalesReport,
} from './summaries';

/** Past midnight in the shop, and still the day before in Greenwich. */
const HALF_PAST_MIDNIGHT = '2026-03-01T16:30:00.000Z';
const MONDAY = { from: '2026-03-02', to: '2026-03-02' };

let shop: Shop;
beforeEach(async () => {
  shop = await openShop({ at: '2026-03-02T12:00:00+08:00' });
  await addCustomer(shop.db, 'Ana', { customer_no: 'CUST-000007', current_balance: 39_000 });
  await addSale(shop.db, 'SI-1', HALF_PAST_MIDNIGHT, 42_000, { discount_amount: 500 });
  await addOrder(shop.db, 'SO-1', HALF_PAST_MIDNIGHT, 60_000, { amount_paid: 21_000 });
  await addPayment(shop.db, 'PAY-1', HALF_PAST_MIDNIGHT, 21_000, { method_name: 'Check' });
  await addExpense(shop.db, 'EXP-1', HALF_PAST_MIDNIGHT, 1500);
});
afterEach(() => shop.close());

test('what came in is one amount in the summary, by method and in the trend', async () => {
  const sales = await fetchSalesReport(MONDAY.from, MONDAY.to);
  expect(sales).toMatchObject({ collected: 630, posRevenue: 420, arCollections: 210, invoices: 1, posSales: 1 });
  const chart = await fetchSalesChart(MONDAY.from, MONDAY.to, 'monthly');
  expect(chart).toEqual([{ period: '2026-03', orders: 210, pos: 420, total: 630 }]);
  const { rows } = await fetchArPayments(MONDAY);
  expect(rows).toMatchObject([{ paymentIds: ['PAY-1'], appliedTo: 'On account', method: 'Check', amount: 210 }]);
});

test('the four places that tell what is owed agree', async () => {
  const owed = [
    (await fetchSalesReport(MONDAY.from, MONDAY.to)).outstanding,
    (await fetchAgingReport()).total,
    (await fetchBalanceSummary()).total,
    (await fetchBalanceRows({})).rows[0]?.total,
    (await fetchAgingInvoices({ bucket: 'all' })).rows[0]?.outstanding,
  ];
  expect(owed).toEqual([390, 390, 390, 390, 390]);
});

test('filters narrow the rows and the figures of expenses, never their split', async () => {
  const none = { search: 'rent' };
  expect((await fetchExpenseRows({ ...MONDAY, ...none })).rows).toEqual([]);
  const [row] = (await fetchExpenseRows({ ...MONDAY, search: '' })).rows;
  expect(row).toMatchObject({ id: 'EXP-1', date: '2026-03-02', total: 15, status: 'approved' });
  const report = await fetchExpenseReport(MONDAY.from, MONDAY.to, none);
  expect(report).toMatchObject({ total: 0, vsPrevious: null, categories: [{ name: 'Uncategorized', total: 15 }] });
});

test('a discount report covers all that its filters leave', async () => {
  const report = await fetchDiscountReport({ ...MONDAY, typeId: 'manual', source: 'pos' });
  expect(report).toMatchObject({
    total: 1,
    rows: [{ key: 'SI-1-transaction-0', type: 'Manual', typeId: null, item: null, amount: 5 }],
    summary: { total: 5, uses: 1, byType: [{ typeId: null, name: 'Manual', amount: 5 }] },
  });
  expect((await fetchDiscountReport({ ...MONDAY, source: 'order' })).summary).toEqual({
    total: 0,
    uses: 0,
    byType: [],
  });
});

test('a shop without stock has an inventory report', async () => {
  expect(await fetchInventorySummary()).toMatchObject({ products: 0, stockValue: 0 });
  expect(await fetchStockRows({ status: 'all' })).toEqual({ rows: [], page: 1, lastPage: 1, perPage: 25, total: 0 });
  expect((await fetchExpiryRows({ days: 90 })).rows).toEqual([]);
});

test.each([
  [{ data: [{}, {}], meta: { current_page: 3, per_page: 25, last_page: 4, total: 77 } }, [50, 51], 4, 25, 77],
  [{ data: [{}, {}] }, [0, 1], 1, 25, 2],
  ['maintenance', [], 1, 25, 0],
])('the page of %j', (reply, rows, lastPage, perPage, total) => {
  expect(reportPage(reply, (_, position) => position)).toMatchObject({ rows, lastPage, perPage, total });
});
