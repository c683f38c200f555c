import { expect, test } from 'vitest';

import { statusTone } from './searchTypes';

test.each([
  ['Paid', 'success'],
  ['partially_paid', 'success'],
  ['unpaid', 'warning'],
  ['active', 'success'],
  ['inactive', 'muted'],
  ['voided', 'danger'],
  ['pending', 'warning'],
  ['draft', 'muted'],
])('the status %s is %s', (status, tone) => {
  expect(statusTone(status)).toBe(tone);
});
