import { expect, test } from 'vitest';

import type { PaymentMethodType } from '@/rules/paymentMethodTypes';

import { needsReference, quickCash, remainingOf, saleCta } from './tenders';

const tender = (amount: number) => ({ methodId: 'cash', amount, reference: '' });
const DISABLED = (label: string) => ({ kind: 'disabled', label });

test.each([
  ['nothing typed', 100, 0, true, DISABLED('Enter an amount')],
  ['an unreadable amount', 100, null, true, DISABLED('Enter an amount')],
  ['cash half a centavo short', 100, 99.995, true, { kind: 'complete', change: 0 }],
  ['cash a centavo short', 100, 99.99, true, { kind: 'add' }],
  ['too much cash', 100, 500, true, { kind: 'complete', change: 400 }],
  ['half a centavo too much by card', 100, 100.005, false, { kind: 'complete', change: 0 }],
  ['a centavo too much by card', 100, 100.01, false, DISABLED('Amount is more than due')],
  ['cash for a free sale', 0, 20, true, { kind: 'complete', change: 20 }],
])('%s', (_case, remaining, amount, cash, expected) => {
  expect(saleCta(remaining, amount, cash)).toEqual(expected);
});

test.each([
  [135, [150, 200, 500, 1000]],
  [100, [500, 1000]],
  [100.01, [150, 200, 500, 1000]],
  [1000, []],
  [0, []],
])('for %d, people hand over %j', (due, sums) => {
  expect(quickCash(due)).toEqual(sums);
});

test('part payments leave what is still due, to the centavo', () => {
  expect(remainingOf(0.3, [tender(0.1)])).toBe(0.2);
  expect(remainingOf(100, [tender(60), tender(60)])).toBe(0);
});

test.each<[PaymentMethodType, string, boolean]>([
  ['cash', '', false],
  ['ewallet', '  ', true],
  ['ewallet', '77', false],
  ['check', '', false],
])('%s with the reference %j', (type, reference, missing) => {
  expect(needsReference({ id: 'm', name: 'M', type }, reference)).toBe(missing);
});
