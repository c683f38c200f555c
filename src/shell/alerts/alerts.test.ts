import { expect, test } from 'vitest';

import { buildAlerts, type AlertFigures } from './alerts';

const figures = (some: Partial<AlertFigures>): AlertFigures => ({
  outOfStock: 0,
  expired: 0,
  overdue30Count: 0,
  overdueCount: 0,
  overdueAmount: 0,
  lowStock: 0,
  expiringSoon: 0,
  ...some,
});

test.each<[string, Partial<Parameters<typeof buildAlerts>[0]>, string[][]]>([
  ['nothing', {}, []],
  [
    'stock',
    { dash: figures({ outOfStock: 1, lowStock: 2, expiringSoon: 3 }), approvals: 4, lowStockDays: 10 },
    [
      ['critical', '1 product out of stock', 'Lost sales until restocked · Stock Levels'],
      ['high', '4 waiting for approval', 'Voids, returns, disposals and adjustments'],
      ['medium', '2 products running low', 'At reorder level or under 10 days of stock · Stock Levels'],
      ['medium', '3 batches expiring soon', 'Within 30 days · Expiry Tracking'],
    ],
  ],
  [
    'old debts',
    { dash: figures({ overdueCount: 5, overdue30Count: 2, overdueAmount: 90 }) },
    [
      ['critical', '2 balances over 30 days overdue', 'Follow up collections · Customers'],
      ['high', '3 balances past due', 'Up to 30 days late · Customers'],
    ],
  ],
  [
    'a young debt',
    { dash: figures({ overdueCount: 1, overdueAmount: 1234.5 }) },
    [['high', '1 balance past due', '₱1,234.50 overdue · Customers']],
  ],
  [
    'a new package beside newer code',
    { update: { apk: '2.1', ota: true } },
    [['medium', 'New app version 2.1', 'Download and install · Settings → About']],
  ],
  [
    'newer code alone',
    { update: { apk: null, ota: true } },
    [['low', 'App update ready', 'Quick restart to apply · Settings → About']],
  ],
])('%s: the most urgent comes first', (_what, inputs, expected) => {
  const alerts = buildAlerts({
    approvals: 0,
    dash: null,
    lowStockDays: null,
    expiryDays: null,
    backup: null,
    ...inputs,
  });
  expect(alerts.map(({ level, title, sub }) => [level, title, sub])).toEqual(expected);
});

const NOW = Date.parse('2026-03-15T09:00:00+08:00');
const daysAgo = (days: number) => new Date(NOW - days * 86_400_000).toISOString();

test.each([
  { when: 'never', lastAt: null, expected: ['high', 'No backup yet'] },
  { when: '6 days and 23 hours ago', lastAt: daysAgo(6 + 23 / 24), expected: undefined },
  { when: '7 days ago', lastAt: daysAgo(7), expected: ['medium', 'Last backup 7 days ago'] },
  { when: 'years ahead, by a wrong clock', lastAt: daysAgo(-900), expected: ['medium', 'Time for a backup'] },
  { when: '14 days ago', lastAt: daysAgo(14), expected: ['high', 'Last backup 14 days ago'] },
  { when: 'never, with nothing to lose yet', lastAt: null, hasData: false, expected: undefined },
])('the data was last saved $when: $expected', ({ lastAt, hasData = true, expected }) => {
  const [reminder] = buildAlerts({
    approvals: 0,
    dash: null,
    lowStockDays: null,
    expiryDays: null,
    backup: { hasData, lastAt },
    now: NOW,
  });
  expect(reminder && [reminder.level, reminder.title]).toEqual(expected);
});
