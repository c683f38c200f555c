import { expect, test } from 'vitest';

import { mapExpiryBatch } from '@/client/inventory/expiry';

import { disposalErrors } from './disposalErrors';
import { expiryTone, expiryWords } from './expiryTexts';

test.each([
  [-3, 'expired 3d', 'danger'],
  [0, 'today', 'warning'],
  [7, '7d left', 'warning'],
  [8, '8d left', 'muted'],
  [null, '', 'muted'],
])('%s days before it expires: %s', (daysLeft, words, tone) => {
  expect([expiryWords({ daysLeft }), expiryTone({ daysLeft })]).toEqual([words, tone]);
});

test.each([
  ['1200.5', undefined],
  ['1,200', undefined],
  ['0.1', undefined],
  ['', ''],
  ['0', 'Enter a quantity above zero.'],
  ['1,20', 'Counts must be numbers.'],
  ['2kg', 'Counts must be numbers.'],
  ['1200.51', 'Only 1200.5 left in that lot.'],
])('of 1200.5 pieces, “%s” are written off: %s', (quantity, error) => {
  const lot = mapExpiryBatch({ remaining_quantity: 1200.5 });
  expect(disposalErrors({ lot, quantity, reason: 'expired', notes: '' }).quantity).toBe(error);
});
