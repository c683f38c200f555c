import { afterEach, beforeEach, expect, test } from 'vitest';

import { refusal } from '@/testing/refusal';
import { addProduct } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';

const SEEDED = ['Bottle', 'Box', 'Case', 'Kilogram', 'Pack', 'Piece', 'Sachet', 'Sack'];

let shop: Shop;
let tray: string;

beforeEach(async () => {
  shop = await openShop();
  const { data } = await shop.api.post<{ data: { id: string } }>('/units', {
    name: ' Tray ',
    default_content_unit: 'pc',
  });
  tray = data.data.id;
});
afterEach(() => shop.close());

async function units() {
  return (await shop.api.get<{ data: { id: string; name: string }[] }>('/units')).data.data;
}

test('new units follow the system’s, in the order in which they were created', async () => {
  const created = await shop.api.post<unknown>('/units', { name: 'Dozen', is_active: false });
  const dozen = {
    id: expect.any(String),
    name: 'Dozen',
    abbreviation: null,
    default_content_unit: null,
    is_active: false,
    is_system: false,
    sort_order: 2,
  };
  expect(created).toMatchObject({ status: 201, data: { data: dozen } });
  const all = await units();
  expect(all.map(({ name }) => name)).toEqual([...SEEDED, 'Tray', 'Dozen']);
  expect(all[5]).toMatchObject({ id: 'unit_pc', abbreviation: 'pc', is_active: true, is_system: true, sort_order: 0 });
  expect(all[8]).toEqual({ ...dozen, name: 'Tray', default_content_unit: 'pc', is_active: true, sort_order: 1 });
});

test('a system unit is renamed and switched off like any other', async () => {
  await shop.api.patch('/units/unit_pc', { name: 'PIECE' });
  const { data } = await shop.api.patch<unknown>('/units/unit_pc', { is_active: false });
  expect(data).toMatchObject({ data: { name: 'PIECE', abbreviation: 'pc', is_active: false, is_system: true } });
});

const missing = { response: { status: 404, data: { message: 'Unit not found.' } } };
test.each([
  ['post', '', {}, refusal('The name field is required.', 'name')],
  ['post', '', { name: 'tray' }, refusal('A unit with this name already exists.', 'name')],
  ['patch', '/unit_pc', { name: ' ' }, refusal('The name field is required.', 'name')],
  ['patch', '/unit_pc', { name: 'box' }, refusal('A unit with this name already exists.', 'name')],
  ['patch', '/none', { name: 'box' }, missing],
  ['delete', '/none', {}, missing],
  ['delete', '/unit_pc', {}, refusal('System units cannot be deleted. Deactivate it instead.')],
])('%s %s with %j is refused', async (method, path, data, reason) => {
  const before = await units();
  const refused = shop.api.request({ method, url: `/units${path}`, data });
  await expect(refused).rejects.toMatchObject(reason);
  expect(await units()).toEqual(before);
});

test('a unit that a product uses is switched off instead of deleted', async () => {
  await addProduct(shop.db, 'eggs', { purchase_pack_unit: 'TRAY' });
  const remove = () => shop.api.delete<unknown>(`/units/${tray}`);
  expect((await remove()).data).toEqual({ message: 'Unit deactivated.' });
  expect((await units()).at(-1)).toMatchObject({ id: tray, is_active: false });
  await shop.db.run("UPDATE products SET purchase_pack_unit = 'box'");
  expect((await remove()).data).toEqual({ message: 'Unit deleted.' });
  expect((await units()).map(({ name }) => name)).toEqual(SEEDED);
});

test('products and the register’s copy both get the new name of a unit', async () => {
  const named = 'SELECT id, base_unit, purchase_pack_unit FROM products ORDER BY id';
  shop.at('2026-03-02T08:00:00Z');
  await addProduct(shop.db, 'eggs', { base_unit: 'pc', purchase_pack_unit: 'TRAY' });
  await addProduct(shop.db, 'salt', { base_unit: 'Sack' });
  await addProduct(shop.db, 'seedlings', { base_unit: 'Tray', purchase_pack_unit: 'Box' });
  shop.at('2026-03-02T09:00:00Z');
  await shop.api.patch('/units/unit_case', { default_content_unit: 'tray' });
  await shop.api.patch(`/units/${tray}`, { name: 'Flat' });
  expect(await units()).toContainEqual(expect.objectContaining({ name: 'Case', default_content_unit: 'Flat' }));
  expect(await shop.db.all(named)).toEqual([
    { id: 'eggs', base_unit: 'pc', purchase_pack_unit: 'Flat' },
    { id: 'salt', base_unit: 'Sack', purchase_pack_unit: null },
    { id: 'seedlings', base_unit: 'Flat', purchase_pack_unit: 'Box' },
  ]);
  const params = { since: '2026-03-02T08:30:00Z' };
  const { data: changed } = await shop.api.get<{ data: { id: string }[] }>('/pos/products/sync', { params });
  expect(changed.data.map(({ id }) => id)).toEqual(['eggs', 'seedlings']);
});
