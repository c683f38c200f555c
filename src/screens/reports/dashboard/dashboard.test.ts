import { expect, test } from 'vitest';

import { rangeDayKeys } from '@/rules/businessTime';

import { dayLabels } from './chartDays';
import { greeting } from './dayGreeting';
import { activityHref, collectionHref } from './destinations';
import { revenueTrend, salesBar, salesRemark } from './figureTexts';

const history = { pathname: '/online/history', params: { open: 'sale' } };

test.each([
  [
    { type: 'order', drawerId: 'o' },
    { pathname: '/online/order/[id]', params: { id: 'o' } },
  ],
  [{ type: 'pos', drawerId: 'sale' }, history],
  [{ type: 'pos' }, undefined],
  [
    { type: 'goods_receipt', url: '/inventory/goods-receipts/g' },
    { pathname: '/online/goods-receipt/[id]', params: { id: 'g' } },
  ],
  [{ type: 'goods_receipt', url: '/inventory/goods-receipts/' }, undefined],
  [{ type: 'goods_receipt' }, undefined],
  [{ type: 'expense' }, '/online/expenses'],
  [{ type: 'transfer', drawerId: 't', url: '/t' }, undefined],
])('what happened, %j, opens %j', (event, href) => {
  const whole = { drawerId: null, url: null, ...event };
  expect(activityHref(whole, () => true)).toEqual(href);
  expect(activityHref(whole, () => false)).toBeUndefined();
});

test('of what was collected, a sale at the register opens', () => {
  expect(collectionHref({ drawerSource: 'pos', drawerId: 'sale' }, () => true)).toEqual(history);
  expect(collectionHref({ drawerSource: 'pos', drawerId: 'sale' }, () => false)).toBeUndefined();
  expect(collectionHref({ drawerSource: 'pos', drawerId: null }, () => true)).toBeUndefined();
  expect(collectionHref({ drawerSource: 'cheque', drawerId: 'c' }, () => true)).toBeUndefined();
});

test('the trend has a true minus, the average its noun, and no bar vanishes', () => {
  expect([null, 0, -12.34].map(revenueTrend)).toEqual([
    undefined,
    { text: '+0.0%', up: true },
    { text: '−12.3%', up: false },
  ]);
  expect(salesRemark({ revenue: 1000, salesTxns: 4 })).toBe('avg ₱250.00 / sale');
  expect(salesRemark({ revenue: 0, salesTxns: 0 })).toBe('No sales yet');
  expect(
    [
      [50, 200],
      [1, 200],
      [0, 0],
    ].map(([revenue = 0, best = 0]) => salesBar(revenue, best)),
  ).toEqual([25, 4, 4]);
});

test.each([
  ['7d', ['Dec 17', 'Dec 18', 'Dec 19', 'Dec 20', 'Dec 21', 'Dec 22', 'Dec 23']],
  ['30d', ['Nov 24', 'Nov 29', 'Dec 4', 'Dec 9', 'Dec 14', 'Dec 19', 'Dec 23']],
  ['90d', ['Sep 25', 'Oct 12', 'Oct 29', 'Nov 15', 'Dec 2', 'Dec 19', 'Dec 23']],
])('seven days stand under the chart of %s', (period, labels) => {
  expect(dayLabels(rangeDayKeys(period, '2026-12-23T04:00:00Z'))).toEqual(labels);
});

test.each([
  [0, 'Good morning, Ana'],
  [11, 'Good morning, Ana'],
  [12, 'Good afternoon, Ana'],
  [18, 'Good evening, Ana'],
])('at %i o’clock it greets with %s', (hour, words) => {
  expect(greeting(new Date(2026, 11, 23, hour), 'Ana')).toBe(words);
});
