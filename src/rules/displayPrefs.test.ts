import { afterEach, expect, test } from 'vitest';

import { businessOffsetHours } from './businessTime';
import { applyDisplayPrefs, currencySymbol, formatDate, formatDateTime } from './displayPrefs';

afterEach(() => applyDisplayPrefs());

test.each([
  [undefined, '₱', '03/10/2024', 8],
  [{ currency: 'USD', date_format: 'DD/MM/YYYY', timezone: 'Asia/Singapore' }, '$', '10/03/2024', 8],
  [{ currency: 'EUR', date_format: 'YYYY-MM-DD', timezone: 'UTC' }, 'EUR ', '2024-03-10', 0],
  [{ currency: '', date_format: 'toString', timezone: 'Europe/Paris' }, '₱', '03/10/2024', 8],
  [{ currency: 7, date_format: null, timezone: ['UTC'] }, '₱', '03/10/2024', 8],
])('preferences %j', (preferences, symbol, date, offset) => {
  applyDisplayPrefs(preferences);
  expect([currencySymbol(), formatDate('2024-03-10'), businessOffsetHours()]).toEqual([symbol, date, offset]);
});

test.each([
  ['2024-03-09T16:30:00.000Z', '03/10/2024', '03/10/2024 12:30 AM'],
  ['2024-03-10T04:05:00.000Z', '03/10/2024', '03/10/2024 12:05 PM'],
  ['2024-03-10T05:00:00.000Z', '03/10/2024', '03/10/2024 1:00 PM'],
  ['no date', '—', '—'],
  ['2026-13-45', '—', '—'],
  ['99999-01-01', '—', '—'],
  ['', '', ''],
  [null, '', ''],
])('%s reads as "%s" and "%s"', (instant, date, dateTime) => {
  expect([formatDate(instant), formatDateTime(instant)]).toEqual([date, dateTime]);
});
