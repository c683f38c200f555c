import { afterEach, expect, test } from 'vitest';

import { applyDisplayPrefs } from './displayPrefs';
import { fmt, peso } from './fmt';

afterEach(() => applyDisplayPrefs());

test.each([
  [1234.5, '₱1,234.50', '1,234.50', '1234.50'],
  [-1234.5, '−₱1,234.50', '-1,234.50', '-1234.50'],
  [1_000_000, '₱1,000,000.00', '1,000,000.00', '1000000'],
  ['15', '₱15.00', '15.00', '15'],
  ['12.5 kg', '₱12.50', '12.50', '12.50'],
  ['1,234.50', '₱1.00', '1.00', '1'],
  ['abc', '₱0.00', '0.00', '0'],
  [null, '₱0.00', '0.00', '0'],
  [undefined, '₱0.00', '0.00', '0'],
  [Infinity, '₱0.00', '0.00', '0'],
  [-0, '₱0.00', '0.00', '0'],
  [1 / 3, '₱0.33', '0.33', '0.33'],
])('%s reads %s as pesos, %s as money and %s as a quantity', (value, pesos, money, quantity) => {
  expect([peso(value), fmt.money(value), fmt.qty(value)]).toEqual([pesos, money, quantity]);
});

test("amounts carry the workspace's currency", () => {
  applyDisplayPrefs({ currency: 'EUR' });
  expect([peso(-5), fmt.money(5)]).toEqual(['−EUR 5.00', '5.00']);
});
