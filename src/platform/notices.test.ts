import { afterEach, beforeEach, expect, test, vi } from 'vitest';

import { dismissErrors, notify, onPhone, useNotices, warn } from './notices';

beforeEach(() => {
  vi.useFakeTimers();
  // Of tests that ran before.
  useNotices.setState([], true);
});

afterEach(() => {
  vi.useRealTimers();
});

const shown = () => useNotices.getState().map(({ title }) => title);
const shownOnPhone = () => onPhone(useNotices.getState()).map(({ title }) => title);

test('an error stays in sight while successes follow, also on a phone', () => {
  notify('success', 'Added Soap');
  warn('No product with barcode 1');
  expect(shownOnPhone()).toEqual(['Added Soap', 'No product with barcode 1']);
  notify('success', 'Added Rice');
  notify('success', 'Added Salt');
  expect(shown()).toEqual(['No product with barcode 1', 'Added Rice', 'Added Salt']);
  expect(shownOnPhone()).toEqual(['No product with barcode 1', 'Added Salt']);
  expect(onPhone(useNotices.getState(), true)).toMatchObject([{ title: 'No product with barcode 1' }]);
  warn('No product with barcode 2');
  expect(shown()).toEqual(['No product with barcode 1', 'Added Salt', 'No product with barcode 2']);
  expect(shownOnPhone()).toEqual(['No product with barcode 1', 'No product with barcode 2']);
});

test('a new try takes away what the last one said, and no word of goods that are missing', () => {
  warn('Only 3 in stock', 'Soap');
  notify('error', 'Sale failed');
  dismissErrors();
  expect(shown()).toEqual(['Only 3 in stock']);
});

test('a notice that nobody could see, because the app was away, begins its time anew', () => {
  notify('info', 'The payment starts over');
  const away = performance.now() + 60_000;
  const clock = vi.spyOn(performance, 'now').mockReturnValue(away);
  vi.advanceTimersByTime(4500);
  expect(shown()).toEqual(['The payment starts over']);
  clock.mockReturnValue(away + 4500);
  vi.advanceTimersByTime(4500);
  expect(shown()).toEqual([]);
  clock.mockRestore();
});
