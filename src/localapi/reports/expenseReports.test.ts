import { afterEach, beforeEach, expect, test } from 'vitest';

import { insertRow } from '@/devicedb/rows';
import { recordedExpenses } from '@/localapi/expenses/expenses';
import { biggestExpense, expenseTotalsByCategory, listExpenses } from '@/localapi/expenses/expenseTotals';
import { phDayStartUtc } from '@/rules/businessTime';
import type { ExpenseCategoryShare, ExpenseReportRow } from '@/rules/records/ReportRecords';
import { addExpense } from '@/testing/documents';
import { openShop, type Shop } from '@/testing/shop';

let shop: Shop;
beforeEach(async () => {
  shop = await openShop({ at: '2024-05-10T04:00:00.000Z' });
  await insertRow(shop.db, 'expense_categories', { id: 'fares', name: 'Fares', color: '#6c63ff' });
  const spend = async (day: string, description: string, total: number, expense = {}) =>
    addExpense(shop.db, description, phDayStartUtc(day), total, expense);
  await spend('2024-04-23', 'Too early to compare', 99_900);
  await spend('2024-04-24', 'Last week', 30_000);
  await spend('2024-05-01', 'Bus', 10_000, { category_id: 'fares', vendor: 'City Lines', expense_no: 'EXP-000007' });
  await spend('2024-05-01', 'Jeepney', 5000, { category_id: 'fares', void_status: 'pending' });
  await spend('2024-05-07', 'Ice', 30_000);
  await spend('2024-05-07', 'Void', 99_900, { status: 'voided', category_id: 'fares' });
});
afterEach(() => shop.close());

async function report<T = object>(path: string, params = {}): Promise<T> {
  return (await shop.api.get<T>(`/reports/expenses/${path}`, { params })).data;
}

const WEEK = { from: '2024-05-01', to: '2024-05-07' };

test.each([
  [WEEK, { total_amount: 450, pending_amount: 50, approved_count: 3, avg_per_day: 64.29, vs_previous_period: 50 }],
  [
    { from: '2024-05-07', to: '2024-05-07' },
    { total_amount: 300, avg_per_day: 300, vs_previous_period: null },
  ],
  // On four days.
  [{}, { total_amount: 1749, avg_per_day: 437.25, vs_previous_period: null }],
  [{ ...WEEK, status: 'voided' }, { total_amount: 999 }],
  [
    { ...WEEK, status: 'pending' },
    { total_amount: 0, approved_count: 0, avg_per_day: 0 },
  ],
  [{ ...WEEK, status: 'paid' }, { total_amount: 0 }],
  [
    { from: '2024-05-07', to: '2024-05-01' },
    { total_amount: 0, avg_per_day: 0 },
  ],
])('the expenses of %j come to %j', async (params, expected) => {
  expect(await report('summary', params)).toMatchObject(expected);
});

test('each category shows its share', async () => {
  const { categories } = await report<{ categories: ExpenseCategoryShare[] }>('by-category', WEEK);
  expect(categories).toEqual([
    { category_id: null, category_name: 'Uncategorized', total_amount: 300, count: 1, percentage: 66.7 },
    { category_id: 'fares', category_name: 'Fares', total_amount: 150, count: 2, percentage: 33.3 },
  ]);
});

test('the list shows voided expenses too', async () => {
  const { data } = await report<{ data: ExpenseReportRow[] }>('transactions', WEEK);
  expect(data.map((expense) => [expense.description, expense.status])).toEqual([
    ['Void', 'voided'],
    ['Ice', 'approved'],
    ['Jeepney', 'approved'],
    ['Bus', 'approved'],
  ]);
  expect(await report('transactions', { search: 'city' })).toEqual({
    data: [
      {
        id: 'Bus',
        expense_no: 'EXP-000007',
        expense_date: '2024-05-01',
        description: 'Bus',
        category_name: 'Fares',
        total_amount: 100,
        status: 'approved',
      },
    ],
    meta: { current_page: 1, last_page: 1, per_page: 25, total: 1 },
  });
});

const MAY = { from: phDayStartUtc('2024-05-01') };

test.each([
  [MAY, {}, ['Ice', 'Bus', 'Jeepney']],
  [{}, { sort: 'biggest', limit: 3 }, ['Too early to compare', 'Ice', 'Last week']],
  [MAY, { sort: 'category' }, ['Ice', 'Bus', 'Jeepney']],
  [{ categoryId: 'fares' }, { offset: 1 }, ['Jeepney']],
  [{ ...MAY, categoryId: null }, {}, ['Ice']],
  [{ search: ' city ' }, {}, ['Bus']],
] as const)('the recorded expenses of %j with %j', async (choice, page, descriptions) => {
  const expenses = await listExpenses(shop.db, recordedExpenses(choice), page);
  expect(expenses.map(({ description }) => description)).toEqual(descriptions);
});

test('the biggest expense and the colours of the categories', async () => {
  expect(await biggestExpense(shop.db, recordedExpenses(MAY))).toMatchObject({
    description: 'Ice',
    total_amount: 30_000,
  });
  expect(await biggestExpense(shop.db, recordedExpenses({ to: '2024-01-01' }))).toBeNull();
  expect(await expenseTotalsByCategory(shop.db, recordedExpenses(MAY))).toEqual([
    { categoryId: null, name: 'Uncategorized', color: null, total: 30_000, count: 1 },
    { categoryId: 'fares', name: 'Fares', color: '#6c63ff', total: 15_000, count: 2 },
  ]);
});
