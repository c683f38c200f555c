import { afterEach, expect, test } from 'vitest';

import {
  alignSeries,
  bizIsoOffset,
  bizSqlOffset,
  dayOfDate,
  phDayKey,
  phDayRange,
  phDayStartUtc,
  rangeDayKeys,
  rangeWindow,
  setBusinessOffsetHours,
  shortDate,
  todayWindow,
} from './businessTime';

afterEach(() => setBusinessOffsetHours(8));

const HALF_PAST_MIDNIGHT = '2024-03-09T16:30:00.000Z';

test.each([
  [8, '2024-03-09T15:59:59.999Z', '2024-03-09', '2024-03-08T16:00:00.000Z'],
  [8, '2024-03-09T16:00:00.000Z', '2024-03-10', '2024-03-09T16:00:00.000Z'],
  [0, '2024-03-09T23:59:59.999Z', '2024-03-09', '2024-03-09T00:00:00.000Z'],
  [-5, '2024-03-10T03:00:00.000Z', '2024-03-09', '2024-03-09T05:00:00.000Z'],
])('at UTC%i the instant %s belongs to %s, which starts at %s', (offset, instant, day, start) => {
  setBusinessOffsetHours(offset);
  expect(phDayKey(instant)).toBe(day);
  expect(phDayStartUtc(day)).toBe(start);
  expect([dayOfDate(instant), dayOfDate(day)]).toEqual([day, day]);
});

test('windows cover whole business days', () => {
  expect(phDayRange('2024-03-10')).toEqual({ from: '2024-03-09T16:00:00.000Z', to: '2024-03-10T15:59:59.999Z' });
  expect(todayWindow(HALF_PAST_MIDNIGHT)).toEqual({
    phToday: '2024-03-10',
    startUtc: '2024-03-09T16:00:00.000Z',
    nowUtc: HALF_PAST_MIDNIGHT,
    elapsedMs: 30 * 60_000,
  });
  expect(rangeWindow('7d', HALF_PAST_MIDNIGHT)).toEqual({ from: '2024-03-03T16:00:00.000Z', to: HALF_PAST_MIDNIGHT });
  const week = rangeDayKeys('7d', HALF_PAST_MIDNIGHT);
  expect([week.length, week[0], week[6]]).toEqual([7, '2024-03-04', '2024-03-10']);
  expect(rangeDayKeys('constructor', HALF_PAST_MIDNIGHT)).toEqual([]);
  expect(shortDate(HALF_PAST_MIDNIGHT)).toBe('Mar 10');
});

test('a series has one total per day', () => {
  const rows = [
    { day: 'a', total: 5 },
    { day: 'c', total: 7 },
  ];
  expect(alignSeries(['a', 'b', 'c'], rows)).toEqual([5, 0, 7]);
  expect(alignSeries(['a'], null)).toEqual([0]);
});

test.each([
  [8, "'+8 hours'", '+08:00'],
  [0, "'+0 hours'", '+00:00'],
  [-5, "'-5 hours'", '-05:00'],
])('the offset %i reaches SQL as %s and ISO texts as %s', (offset, sql, iso) => {
  setBusinessOffsetHours(offset);
  expect([bizSqlOffset(), bizIsoOffset()]).toEqual([sql, iso]);
});
