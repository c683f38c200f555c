/*
 * Checks how points are earned, taken back, adjusted by hand and configured. Every test gets a
 * fresh shop with one customer, a shift and a sale, so balances and configuration don't carry
 * over. Awards and reversals call the loyalty functions in a transaction on that sale, and the
 * account is then read through the API, as are the manual adjustments.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';

import { insertRow } from '@/devicedb/rows';
import { refusal } from '@/testing/refusal';
import { openShop, type Shop } from '@/testing/shop';

import { awardPointsTx, LOYALTY_DEFAULTS, pointsFor, reversePointsTx } from './loyalty';

const AT = '2026-03-02T01:00:00.000Z';
/**
 * Awards and reversals share this reference, so a repeated call meets what the earlier one left on
 * the document.
 */
const SALE = { source: 'pos', referenceId: 's1', docNo: 'SI-000001', userId: null, at: AT } as const;

let shop: Shop;
beforeEach(async () => {
  shop = await openShop({ at: AT });
  await insertRow(shop.db, 'customers', { id: 'ana', name: 'Ana', created_at: AT, updated_at: AT });
  await insertRow(shop.db, 'shifts', { id: 'sh1', shift_no: 'SHIFT-000001', opened_at: AT, created_at: AT });
  const sale = {
    id: 's1',
    shift_id: 'sh1',
    transaction_no: 'SI-000001',
    subtotal: 0,
    total_amount: 0,
    transacted_at: AT,
  };
  // Awarding reads and writes `points_earned` on this row, so without it a second award wouldn't
  // be noticed.
  await insertRow(shop.db, 'pos_transactions', { ...sale, created_at: AT });
});
afterEach(() => shop.close());

async function award(totalCentavos: number, customerId: string | null = 'ana') {
  let points = 0;
  await shop.db.transaction(async (tx) => {
    points = await awardPointsTx(tx, { ...SALE, customerId, totalCentavos });
  });
  return points;
}

async function account() {
  return (await shop.api.get('/loyalty/customers/ana')).data.loyalty;
}

const adjust = (points: unknown, reason = 'Goodwill') =>
  shop.api.post('/loyalty/customers/ana/adjust', { points, reason });

// A total of 123,456 centavos at 0.002 gives 246.912, which is 2.46 points and is cut to 2.
// Settings may also be text: '0.29' has to work as a rate and '0' as a switch that is off.
test.each([
  [{}, 123_456, 'pos', 2],
  [{}, 49_999, 'pos', 0],
  [{}, 50_000, 'order', 1],
  [{ earn_rate: '0.29' }, 50_000, 'pos', 145],
  [{ earn_from_orders: '0' }, 500_000, 'order', 0],
  [{ is_enabled: false }, 500_000, 'pos', 0],
  [{}, -50_000, 'pos', 0],
] as const)('with %j a total of %i from %s earns %i', (changes, total, source, points) => {
  expect(pointsFor({ ...LOYALTY_DEFAULTS, ...changes }, total, source)).toBe(points);
});

test('a sale earns points once, and its void takes back only what is left of them', async () => {
  expect(await award(500_000, null)).toBe(0);
  // The call without a customer left the sale unmarked, so the first of these still earns 500,000
  // × 0.002 / 100 = 10 points.
  expect([await award(500_000), await award(500_000)]).toEqual([10, 0]);
  await adjust(-8);
  expect(await account()).toMatchObject({ balance: 2, total_earned: 10, total_redeemed: 8, peso_equivalent: 0.02 });
  await shop.db.transaction((tx) => reversePointsTx(tx, SALE));
  // By now the entries of the sale add up to 10 - 2 = 8, but the balance is 0, so nothing is taken
  // and no entry is written.
  await shop.db.transaction((tx) => reversePointsTx(tx, SALE));
  expect(await account()).toMatchObject({ balance: 0, total_earned: 8, total_redeemed: 8, can_redeem: false });
  const { data } = await shop.api.get('/loyalty/customers/ana/transactions');
  expect(data).toMatchObject({
    total: 3,
    data: [
      { type: 'reversed', points: -2, balance_after: 0, description: 'Reversed: POS SI-000001', performed_by: null },
      { type: 'adjust', points: -8, balance_after: 2, description: 'Goodwill', performed_by: 'Owner' },
      { type: 'earned', points: 10, balance_after: 10, description: 'Earned from POS SI-000001' },
    ],
  });
});

test('manual points are whole, need a reason and never go below zero', async () => {
  // The fraction is cut off, not rounded, so this adds 2. The -0.5 below becomes zero and is
  // refused.
  await adjust(2.9);
  expect(await account()).toMatchObject({ balance: 2, total_earned: 2 });
  for (const [points, reason, reply] of [
    [-0.5, 'x', refusal('Enter a number of points other than zero.', 'points')],
    ['x', 'x', refusal('Enter a number of points other than zero.', 'points')],
    [1, ' ', refusal('Give a reason.', 'reason')],
    [-3, 'x', refusal('That would take the balance below zero.', 'points')],
    [1e300, 'x', refusal('That is more than an account can hold.', 'points')],
  ] as const) {
    await expect(adjust(points, reason)).rejects.toMatchObject(reply);
  }
});

test('people without an account have no points', async () => {
  await expect(shop.api.get('/loyalty/customers/nobody')).rejects.toMatchObject({
    response: { status: 404, data: { message: 'Customer not found.' } },
  });
});

test('saving the configuration keeps the fields that were left out', async () => {
  await shop.api.put('/loyalty/config', { points_per_peso: 50, other: 1 });
  const { data } = await shop.api.put('/loyalty/config', { earn_rate: 0.01 });
  expect(data.data).toEqual({ ...LOYALTY_DEFAULTS, points_per_peso: 50, earn_rate: 0.01 });
  await expect(shop.api.put('/loyalty/config', { earn_rate: -1 })).rejects.toMatchObject(
    refusal('Points earned per ₱1 must be zero or more.', 'earn_rate'),
  );
  // The rate alone would fit, but the points for ten million pesos, about 4.8 × 10^19, are beyond
  // the range of exact integers.
  await expect(shop.api.put('/loyalty/config', { earn_rate: 4_801_234_567_890 })).rejects.toMatchObject(
    refusal('The earn rate is too large.', 'earn_rate'),
  );
  for (const points of [0, 'Infinity']) {
    await expect(shop.api.put('/loyalty/config', { points_per_peso: points })).rejects.toMatchObject(
      refusal('Points needed per ₱1 must be at least 1.', 'points_per_peso'),
    );
  }
  // None of the refused saves has changed what is stored.
  expect((await shop.api.get('/loyalty/config')).data).toEqual(data);
});
