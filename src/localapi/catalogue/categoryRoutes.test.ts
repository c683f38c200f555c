import { afterEach, beforeEach, expect, test } from 'vitest';

import { refusal } from '@/testing/refusal';
import { addProduct } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';

const URL = '/products/categories';

let shop: Shop;
let drinks: string;
let juice: string;

beforeEach(async () => {
  shop = await openShop();
  drinks = await create({ name: 'Drinks' });
  juice = await create({ name: ' Juice ', description: 'Fresh', parent_id: drinks, is_active: false });
});
afterEach(() => shop.close());

async function create(body: object): Promise<string> {
  const { data, status } = await shop.api.post<{ id: string }>(URL, body);
  expect(status).toBe(201);
  return data.id;
}

async function list(params = {}) {
  return (await shop.api.get<{ data: { name: string }[] }>(URL, { params })).data;
}

test('the tree is listed with parents and children, page by page', async () => {
  await create({ name: 'Bread', sort_order: '2' });
  const page = await list();
  expect(page).toMatchObject({ total: 3, per_page: 100, from: 1, to: 3 });
  expect(page.data).toEqual([
    {
      id: drinks,
      name: 'Drinks',
      description: null,
      parent_id: null,
      parent: null,
      children: [{ id: juice, name: 'Juice', parent_id: drinks }],
      sort_order: 1,
      is_active: true,
    },
    expect.objectContaining({ name: 'Bread', sort_order: 2 }),
    {
      id: juice,
      name: 'Juice',
      description: 'Fresh',
      parent_id: drinks,
      parent: { id: drinks, name: 'Drinks' },
      children: [],
      sort_order: 2,
      is_active: false,
    },
  ]);
  expect((await list({ page: 2, per_page: 2 })).data).toEqual([expect.objectContaining({ name: 'Juice' })]);
  expect((await shop.api.get<unknown>(`${URL}/${juice}`)).data).toEqual(page.data[2]);
});

test('a save changes what the body names and keeps the rest', async () => {
  const renamed = await shop.api.put<unknown>(`${URL}/${juice}`, { name: 'JUICE', is_active: 1 });
  expect(renamed.data).toMatchObject({ name: 'JUICE', description: 'Fresh', parent_id: drinks, is_active: true });
  const cleared = await shop.api.put<unknown>(`${URL}/${juice}`, { parent_id: '', description: null, sort_order: 'x' });
  expect(cleared.data).toMatchObject({ name: 'JUICE', description: null, parent: null, sort_order: 0 });
});

test('the register fetches the products of a renamed category again', async () => {
  await addProduct(shop.db, 'calamansi', { category_id: juice });
  await addProduct(shop.db, 'cola', { category_id: drinks });
  shop.at('2026-03-03T09:00:00+08:00');
  await shop.api.put(`${URL}/${juice}`, { name: 'Fresh juice' });
  await shop.api.put(`${URL}/${drinks}`, { is_active: false });
  const { data } = await shop.api.get<unknown>('/pos/products/sync', { params: { since: '2026-03-03T00:00:00Z' } });
  expect(data).toMatchObject({ data: [{ id: 'calamansi', category: 'Fresh juice' }] });
});

const missing = { response: { status: 404, data: { message: 'Category not found.' } } };
test.each([
  ['post', '', { parent_id: 'none' }, refusal('The name field is required.', 'name')],
  ['post', '', { name: 'n'.repeat(256) }, refusal('The name must not be greater than 255 characters.', 'name')],
  ['post', '', { name: '😀'.repeat(200) }, refusal('The name field must not be greater than 255 characters.', 'name')],
  ['post', '', { name: 'JUICE', parent_id: 'none' }, refusal('A category with this name already exists.', 'name')],
  ['post', '', { name: 'Tea', parent_id: 'none' }, refusal('The selected parent category is invalid.', 'parent_id')],
  ['get', '/none', {}, missing],
  ['put', '/none', { name: '' }, missing],
  ['put', '/DRINKS', { name: null }, refusal('The name field is required.', 'name')],
  ['put', '/DRINKS', { name: 'juice' }, refusal('A category with this name already exists.', 'name')],
  [
    'put',
    '/DRINKS',
    { name: 'Soda', parent_id: 'DRINKS' },
    refusal('A category cannot be its own parent.', 'parent_id'),
  ],
  ['put', '/DRINKS', { sort_order: 1e300 }, refusal('The sort order is too large.', 'sort_order')],
  ['put', '/DRINKS', { parent_id: 'BELOW' }, refusal('The selected parent category is invalid.', 'parent_id')],
  ['delete', '/none', {}, missing],
  [
    'delete',
    '/DRINKS',
    {},
    refusal('Cannot delete a category that has sub-categories. Remove or reassign them first.'),
  ],
])('%s %s with %j is refused', async (method, path, body, reason) => {
  const before = await list();
  const url = URL + path.replace('DRINKS', drinks);
  const data: unknown = JSON.parse(JSON.stringify(body).replace('DRINKS', drinks).replace('BELOW', juice));
  await expect(shop.api.request({ method, url, data })).rejects.toMatchObject(reason);
  expect(await list()).toEqual(before);
});

test('a category is deleted when only deleted products name it', async () => {
  await addProduct(shop.db, 'calamansi', { category_id: juice });
  const remove = () => shop.api.delete<unknown>(`${URL}/${juice}`);
  const message = 'Cannot delete a category that has products assigned to it.';
  await expect(remove()).rejects.toMatchObject(refusal(message));
  await shop.db.run('UPDATE products SET deleted_at = updated_at');
  expect((await remove()).data).toEqual({ message: 'Category deleted.' });
  expect((await list()).data.map(({ name }) => name)).toEqual(['Drinks']);
});
