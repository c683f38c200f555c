import { afterEach, beforeEach, expect, test } from 'vitest';

import { insertRow } from '@/devicedb/rows';
import { openShop, type Shop } from '@/testing/shop';

const MONDAY = '2026-03-02T01:00:00.000Z';
const TUESDAY = '2026-03-03T01:00:00.000Z';

let shop: Shop;

beforeEach(async () => {
  shop = await openShop({ at: TUESDAY });
  const add = (id: string, updatedAt: string, discount = {}) =>
    insertRow(shop.db, 'discount_types', { id, name: id, value: 5, updated_at: updatedAt, ...discount });
  await add('Monday', MONDAY);
  await add('Tuesday', TUESDAY, { modules_visibility: '["abc","pos"]' });
  await add('Off', TUESDAY, { is_active: 0 });
  await add('Pharmacy', TUESDAY, { modules_visibility: '["pharmacy"]' });
  await add('Unsound', TUESDAY, { type: 'fixed_amount', requires_vat_exemption: 1 });
});
afterEach(() => shop.close());

const SEEDED = ['Senior Citizen', 'PWD'];
test.each([
  ['pos', undefined, ['Monday', 'Tuesday', ...SEEDED], []],
  ['pos', '1970-01-01T00:00:00+00:00', ['Monday', 'Tuesday', ...SEEDED], []],
  ['pos', 'lately', ['Monday', 'Tuesday', ...SEEDED], []],
  ['pharmacy', undefined, ['Monday', 'Pharmacy', ...SEEDED], []],
  ['pos', '2026-03-03T09:00:00+08:00', ['Tuesday'], ['Off', 'Pharmacy', 'Unsound']],
  ['pos', '2027-01-01T00:00:00Z', ['Monday', 'Tuesday'], ['Off', 'Pharmacy', 'Unsound']],
])('the module %s gets since %s: %j', async (module, since, names, removed) => {
  const { data } = await shop.api.get<{ data: { name: string }[]; removed_ids: string[]; server_time: string }>(
    `/discount-types/for-module/${module}`,
    { params: { since } },
  );
  expect(data.data.map(({ name }) => name)).toEqual(names);
  expect(data.removed_ids).toEqual(removed);
  expect(data.server_time).toBe('2026-03-03T00:59:55.000Z');
});
