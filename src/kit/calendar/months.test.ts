import { expect, test } from 'vitest';

import { inRange, monthGrid, selectDayInRange, shiftMonth } from './months';

test.each([
  [2024, 9, 0, 30],
  [2024, 6, 6, 30],
  [2024, 2, 4, 29],
  [2023, 2, 3, 28],
  [1900, 2, 4, 28],
  [2024, 12, 0, 31],
  [24, 2, 4, 29],
])('month %i-%i starts after %i empty cells and has %i days', (year, month, empty, days) => {
  const grid = monthGrid(year, month);
  const key = `${String(year).padStart(4, '0')}-${String(month).padStart(2, '0')}`;
  expect(grid.slice(0, empty)).toEqual(Array(empty).fill(null));
  expect([grid[empty], grid.at(-1), grid.length - empty]).toEqual([`${key}-01`, `${key}-${days}`, days]);
});

test.each([
  [2024, 12, 1, 2025, 1],
  [2024, 1, -1, 2023, 12],
  [2024, 5, -17, 2022, 12],
  [2024, 5, 24, 2026, 5],
  [0, 1, -1, 0, 1],
])('month %i-%i shifted by %i is %i-%i', (year, month1, n, nextYear, nextMonth) => {
  expect(shiftMonth(year, month1, n)).toEqual({ year: nextYear, month1: nextMonth });
});

test('two taps make a range in date order, a third one starts a new range', () => {
  const taps = ['2024-03-10', '2024-03-04', '2024-03-07', '2024-03-07'];
  let selection: ReturnType<typeof selectDayInRange> | null = null;
  const ranges = taps.map((day) => (selection = selectDayInRange(selection, day)));
  expect(ranges).toEqual([
    { from: '2024-03-10', to: null },
    { from: '2024-03-04', to: '2024-03-10' },
    { from: '2024-03-07', to: null },
    { from: '2024-03-07', to: '2024-03-07' },
  ]);
  const days = ['2024-03-03', '2024-03-04', '2024-03-10', '2024-03-11'];
  expect(days.map((day) => inRange(day, '2024-03-04', '2024-03-10'))).toEqual([false, true, true, false]);
});
