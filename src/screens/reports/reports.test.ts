import { afterEach, beforeEach, expect, test, vi } from 'vitest';

import type { AgingReportRow, ArPaymentRow } from '@/client/reports/reportRows';
import { mapAging, mapExpenseReport, mapInventorySummary, mapSalesReport } from '@/client/reports/summaries';
import { setActiveMode } from '@/rules/activeMode';
import type { SalesFeedRow } from '@/rules/records/PosTransaction';

import { agingRow, agingSection } from './agingReport';
import { balanceRow, largestOf } from './customersReport';
import { expensesReport } from './expensesReport';
import { expiryRow, inventoryReport, stockRow } from './inventoryReport';
import { pagerInfo } from './pagerInfo';
import { dayCount, enteredPeriod, lastDays, periodText } from './period';
import type { ReportActions, SectionState } from './ReportModel';
import { arSection, feedRow, salesReport } from './salesReport';
import { segsOf, shortPeso } from './segsOf';
import { trendChart, trendLabels } from './trendChart';

beforeEach(() => setActiveMode('offline'));
afterEach(() => setActiveMode(null));

/** Past midnight in the shop, and still the day before in Greenwich. */
const NOW = '2026-03-09T16:30:00.000Z';

test.each([
  [1, '2026-03-10', 'Today · 03/10/2026'],
  [7, '2026-03-04', '03/04/2026 – 03/10/2026 · 7 days'],
  [30, '2026-02-09', '02/09/2026 – 03/10/2026 · 30 days'],
])('the last %i days', (days, from, words) => {
  const period = lastDays(days, NOW);
  expect(period).toEqual({ from, to: '2026-03-10' });
  expect(dayCount(period)).toBe(days);
  expect(periodText(period, '2026-03-10')).toBe(words);
});

test('swapped dates mean the days between them, and a missing one means nothing yet', () => {
  expect(enteredPeriod({ from: '2026-03-10', to: '2026-03-04' })).toEqual({ from: '2026-03-04', to: '2026-03-10' });
  expect(enteredPeriod({ from: '', to: '2026-03-04' })).toBeNull();
  expect(periodText({ from: '2026-03-04', to: '2026-03-04' }, '2026-03-10')).toBe('03/04/2026');
});

test.each([
  [999.6, '₱1000'],
  [1500, '₱1.5k'],
  [10_000, '₱10k'],
  [-1_000_000, '−₱1.0M'],
])('%d in short', (amount, words) => {
  expect(shortPeso(amount)).toBe(words);
});

test.each([
  [10, 30, '33.3%'],
  [15, 30, '50%'],
  [10, 0, '0%'],
])('%d of %d', (raw, total, pct) => {
  const [segment] = segsOf([{ label: 'Cash', raw, color: '' }], total);
  expect(segment).toMatchObject({ value: `₱${raw}.00`, pct, w: total && (raw / total) * 100 });
});

test.each([
  [7, 4, ['1', '3', '5', '7']],
  [30, 4, ['1', '11', '20', '30']],
  [7, 7, ['1', '2', '3', '4', '5', '6', '7']],
  [1, 7, ['1']],
])('of %i periods %i at most have a label', (count, room, labels) => {
  const periods = Array.from({ length: count }, (_, index) => String(index + 1));
  expect(trendLabels(periods, room)).toEqual(labels);
});

test('a day is labelled without its year, and a month as it is', () => {
  expect(trendLabels(['2026-03-09', '2026-04'], 4)).toEqual(['03/09', '2026-04']);
});

test.each([
  [1, 'daily', 500, false, 'A trend needs at least two days. Switch to 7 days or 30 days.'],
  // A tablet has date fields in place of those buttons.
  [1, 'daily', 500, true, 'A trend needs at least two days. Choose an earlier first day.'],
  [7, 'monthly', 500, true, 'Only one month in this range — switch to Daily.'],
  [7, 'daily', 500, false, 'Only one day in this range has revenue — a trend needs two.'],
  [7, 'monthly', 0, false, 'No revenue in this range yet.'],
] as const)('a trend of one point: %i days, %s', (days, grouping, total, tablet, empty) => {
  const points = [{ period: '2026-03', orders: 0, pos: total, total }];
  expect(trendChart({ points, days, grouping, onGroup: vi.fn(), tablet }).empty).toBe(empty);
});

test.each([
  [3, 60, 'Showing 51–60 of 60 results'],
  [1, 0, 'No results'],
])('page %i of %i rows', (page, total, words) => {
  expect(pagerInfo(page, 25, total)).toBe(words);
});

test.each([
  [1, '₱30.00'],
  [2, undefined],
])('collected payments on %i pages have the total %s', (lastPage, total) => {
  const rows = [10, 20].map((amount) => ({ amount }) as ArPaymentRow);
  const payments = { data: { rows, total: 2, page: 1, lastPage }, error: null, isRefetching: false, refetch: vi.fn() };
  expect(arSection({} as SectionState, payments, { openAr: vi.fn() } as unknown as ReportActions, false).total).toBe(
    total,
  );
});

test('the profit is unknown until the expenses are', () => {
  const sales = mapSalesReport({ summary: { collected: 100 } }, {});
  const profit = (total?: number) => {
    const expenses = total === undefined ? undefined : mapExpenseReport({ total_amount: total }, {});
    return salesReport({ sales, expenses }, []).minis[0];
  };
  expect(profit()).toMatchObject({ value: '—', fg: 'muted' });
  expect(profit(0)).toMatchObject({ value: '₱100.00', fg: 'ok' });
  expect(profit(150)).toMatchObject({ value: '−₱50.00', sub: 'After ₱150 expenses', fg: 'bad' });
});

test.each([
  [null, '—', 'muted'],
  [0, '▲ 0.0%', 'ok'],
  [12.5, '▲ 12.5%', 'bad'],
  [-3, '▼ 3.0%', 'ok'],
])('expenses that changed by %s percent', (change, value, fg) => {
  const report = expensesReport(mapExpenseReport({ vs_previous_period: change }, {}), 1, []);
  expect(report.minis[3]).toMatchObject({ value, fg });
});

test.each([
  [2, '5 SKUs'],
  [9, '0 SKUs'],
])('of 10 products 3 are low and %i are out', (out, inStock) => {
  const summary = { total_products: 10, low_stock_count: 3, out_of_stock_count: out };
  const [health] = inventoryReport(mapInventorySummary(summary), []).splits;
  expect(health?.segs[0]?.value).toBe(inStock);
});

test.each([
  [{ status: 'voided' }, 'Voided'],
  [{ void_status: 'pending' }, 'Void pending'],
  [{ payment_status: 'partial' }, 'Partial'],
  [{ payment_status: 'unpaid' }, 'Unpaid'],
  [{}, 'Paid'],
])('a sale with %j', (state, pill) => {
  const sale = { source: 'pos', transacted_at: NOW, item_count: 1, status: 'completed', total_amount: 5 };
  const row = feedRow({ ...sale, ...state } as SalesFeedRow);
  expect(row).toMatchObject({ title: 'Walk-in', meta: '— · 03/10/2026 12:30 AM', extra: 'POS · 1 item', pill });
});

test.each([
  [1234.5, '1,234.5 on hand', undefined],
  [0, '0 on hand', 'danger'],
  [-2, '−2 on hand', undefined],
])('%d on hand', (onHand, value, valueTone) => {
  const level = { key: 'p', name: 'Rice', sku: null, warehouse: 'Main', available: 0, reorder: null, value: 0 };
  expect(stockRow({ ...level, onHand, status: 'ok' })).toMatchObject({ meta: 'Main', value, valueTone });
});

test.each([
  [-3, 'Expired 3d ago', 'danger', 'Expired 03/10/2026'],
  [0, '0 days left', 'danger', 'Expires 03/10/2026'],
  [45, '45 days left', 'warning', 'Expires 03/10/2026'],
])('a lot with %i days left', (daysLeft, pill, tone, extra) => {
  const lot = { id: 'l', name: 'Milk', lot: 'A', warehouse: null, remaining: 1, expiry: '2026-03-10', daysLeft };
  expect(expiryRow(lot)).toMatchObject({ meta: 'Lot A', pill, tone, extra });
});

const ORDER: AgingReportRow = {
  id: 'order',
  invoiceNo: 'SO-1',
  issueDate: null,
  dueDate: null,
  customer: 'Ana',
  total: 50,
  outstanding: 20,
  daysOverdue: 0,
  bucket: 'current',
};

test.each([
  [-5, 'current', 'Due in 5d', 'muted'],
  [0, 'current', 'Due today', 'muted'],
  [15, 'current', '15d overdue', 'success'],
  [70, 'days_61', '70d overdue', 'danger'],
] as const)('an order %i days after it was due', (daysOverdue, bucket, pill, tone) => {
  expect(agingRow({ ...ORDER, daysOverdue, bucket })).toMatchObject({ extra: 'of ₱50.00', pill, tone });
});

test('what is owed outside of orders opens its customer', () => {
  const opened = (what: string) => (id: string) => () => void openings.push(`${what} ${id}`);
  const openings: string[] = [];
  const actions = { openInvoice: opened('order'), openCustomer: opened('customer') } as unknown as ReportActions;
  const page = { rows: [ORDER, { ...ORDER, id: 'account:ana' }], page: 1, lastPage: 1, total: 2 };
  const query = { data: page, error: null, isRefetching: false, refetch: vi.fn() };
  agingSection({} as SectionState, query, actions).query.data?.rows.forEach(({ open }) => open?.());
  expect(openings).toEqual(['order order', 'customer ana']);
});

test.each([
  [[5, 0, 0, 0], 'Current'],
  [[5, 40, 0, 0], '31–60 ₱40'],
  [[5, 40, 0, 7], '90+ ₱7'],
])('a balance of the ages %j', (buckets, pill) => {
  const customer = { key: 'c', customerId: null, no: null, phone: null, name: 'Ana', total: 5, buckets };
  expect(balanceRow(customer).pill).toBe(pill);
});

test('the largest balance is the first of equal ones', () => {
  const rows = [500, 800, 800].map((total, index) => ({ total, index }));
  expect(largestOf(rows)?.index).toBe(1);
  expect(largestOf([{ total: 0 }])).toBeUndefined();
});

test('a reply without a bucket still has all four', () => {
  const rows = [{ total: 1 }, { customer_name: 'Ana', total: '7', days_61: 2, over_90: 1 }];
  const report = mapAging({ current: { amount: 5, count: 1 } }, rows);
  expect(report.buckets.map(({ amount }) => amount)).toEqual([5, 0, 0, 0]);
  expect(report.customers).toEqual([
    { name: 'Ana', total: 7, overdue: 3 },
    { name: 'Customer', total: 1, overdue: 0 },
  ]);
});
