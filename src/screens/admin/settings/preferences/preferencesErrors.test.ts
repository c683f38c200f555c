import { expect, test } from 'vitest';

import { preferencesErrors } from './preferencesErrors';

test.each([
  ['1', '1', undefined, undefined],
  ['090', ' 180 ', undefined, undefined],
  ['', '0', 'Enter 1 to 90 days', 'Enter 1 to 180 days'],
  ['91', '181', 'Enter 1 to 90 days', 'Enter 1 to 180 days'],
  ['7.5', '30', 'Enter 1 to 90 days', undefined],
])('warnings "%s" days before the end of the stock and "%s" before an expiry', (low, expiry, lowError, expiryError) => {
  expect(preferencesErrors({ lowStockDays: low, expiryDays: expiry })).toEqual({
    lowStockDays: lowError,
    expiryDays: expiryError,
  });
});
