import { afterEach, expect, test } from 'vitest';

import { applyDisplayPrefs } from './displayPrefs';
import { cents, formatPeso, pesos, pesosToCentavos, roundCentavos } from './money';

afterEach(() => applyDisplayPrefs());

test('amounts from requests round halves up, calculated ones away from zero', () => {
  expect([0.015, -0.015, 1.005, '12.5', null, { toString: 'x' }].map(cents)).toEqual([2, -1, 100, 1250, 0, Number.NaN]);
  expect([2.5, -2.5, -1.5, -0.2].map(roundCentavos)).toEqual([3, -3, -2, 0]);
  expect(pesosToCentavos(-0.015)).toBe(-2);
  expect([250, null, 1000].map(pesos)).toEqual([2.5, 0, 10]);
});

test.each([
  [123_450, '₱1,234.50'],
  [-123_450, '₱-1,234.50'],
  [5, '₱0.05'],
  [100_000_000_00, '₱100,000,000.00'],
])('%i centavos read %s', (centavos, text) => {
  expect(formatPeso(centavos)).toBe(text);
});

test("the symbol is the workspace's unless one is given", () => {
  applyDisplayPrefs({ currency: 'USD' });
  expect([formatPeso(100), formatPeso(100, { symbol: 'P' }), formatPeso(100, { symbol: '' })]).toEqual([
    '$1.00',
    'P1.00',
    '1.00',
  ]);
});
