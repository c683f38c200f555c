import { expect, test } from 'vitest';

import { loyaltyBody, loyaltyProblem, mapLoyalty } from './loyaltySettings';

test('a programme that was never set up gets its defaults, and goes back as it came', () => {
  const form = mapLoyalty({});
  expect(form).toEqual({
    enabled: true,
    earnRate: '1',
    pointsPerPeso: '100',
    minRedeem: '500',
    maxRedeem: '0',
    expiryMonths: '0',
    fromPos: true,
    fromOrders: true,
  });
  const config = {
    is_enabled: false,
    earn_rate: 0.002,
    points_per_peso: 50,
    minimum_redeem_points: 0,
    maximum_redeem_per_transaction: 900,
    points_expiry_months: 12,
    earn_from_pos: false,
    earn_from_orders: true,
  };
  expect(loyaltyBody(mapLoyalty(config))).toEqual(config);
});

test.each([
  [{ earnRate: '0' }, null],
  [{ earnRate: '99.9999' }, null],
  [{ earnRate: '100' }, 'Points earned per ₱1 must be between 0 and 99.9999'],
  [{ earnRate: ' ' }, 'Points earned per ₱1 must be between 0 and 99.9999'],
  [{ earnRate: '1.2.3', pointsPerPeso: '' }, 'Points earned per ₱1 must be between 0 and 99.9999'],
  [{ earnRate: '1,5' }, 'Points earned per ₱1 must be between 0 and 99.9999'],
  [{ pointsPerPeso: '0' }, 'Points needed per ₱1 must be a whole number, at least 1'],
  [{ pointsPerPeso: '9007199254740992' }, 'Points needed per ₱1 must be a whole number, at least 1'],
  [{ minRedeem: '0', maxRedeem: '0', expiryMonths: '0' }, null],
  [{ minRedeem: '' }, 'Minimum points to redeem must be a whole number'],
  [{ maxRedeem: '1.5' }, 'Max points per transaction must be a whole number'],
  [{ expiryMonths: '' }, 'Expiry months must be a whole number'],
])('the settings %j are refused with %j', (change, text) => {
  expect(loyaltyProblem({ ...mapLoyalty({}), ...change })?.text ?? null).toBe(text);
});
