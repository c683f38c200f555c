import { afterEach, beforeEach, expect, test } from 'vitest';

import { insertRow } from '@/devicedb/rows';
import { refusal } from '@/testing/refusal';
import { addProduct } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';

const MONDAY = '2026-03-02T01:00:00.000Z';
const TUESDAY = '2026-03-03T01:00:00.000Z';
const BLANK = { code: null, description: null, markup_percent: null };
const RETAIL = { ...BLANK, id: 'pl_retail', name: 'Retail', sort_order: 0, is_default: true, is_active: true };
const WHOLESALE = {
  ...BLANK,
  id: 'pl_wholesale',
  name: 'Wholesale',
  sort_order: 1,
  is_default: false,
  is_active: true,
};

let shop: Shop;

beforeEach(async () => {
  shop = await openShop({ at: MONDAY });
  await addProduct(shop.db, 'soap');
  await insertRow(shop.db, 'product_prices', { product_id: 'soap', price_level_id: 'pl_wholesale', price: 900 });
  shop.at(TUESDAY);
});
afterEach(() => shop.close());

async function levels() {
  return (await shop.api.get<{ data: unknown[] }>('/price-levels')).data.data;
}

/** The time that tells the register to fetch the product again. */
async function productChangedAt() {
  const [product] = await shop.db.all<{ updated_at: string }>('SELECT updated_at FROM products');
  return product?.updated_at;
}

async function addCustomer(id: string, levelId: string) {
  await insertRow(shop.db, 'customers', {
    id,
    name: id,
    price_level_id: levelId,
    created_at: MONDAY,
    updated_at: MONDAY,
  });
}

test('a new level comes last and marks every product as changed', async () => {
  const created = await shop.api.post<{ data: unknown }>('/price-levels', { name: ' Dealer ', markup_percent: '7.5' });
  const dealer = { ...WHOLESALE, id: expect.any(String), name: 'Dealer', markup_percent: 7.5, sort_order: 2 };
  expect(created).toMatchObject({ status: 201, data: { data: dealer } });
  expect(await levels()).toEqual([RETAIL, WHOLESALE, dealer]);
  expect(await productChangedAt()).toBe(TUESDAY);
});

test('a save changes what the body names and keeps the rest', async () => {
  const url = '/price-levels/pl_wholesale';
  await shop.api.put(url, {
    name: 'wholesale',
    code: ' WS ',
    description: 'By the box',
    markup_percent: 5,
    sort_order: '4',
  });
  const { data } = await shop.api.put<unknown>(url, { markup_percent: '', is_default: false });
  expect(data).toEqual({
    data: { ...WHOLESALE, name: 'wholesale', code: 'WS', description: 'By the box', sort_order: 4 },
  });
});

test('making a level the default also switches it on', async () => {
  await shop.api.put('/price-levels/pl_wholesale', { is_active: false });
  expect(await levels()).toEqual([RETAIL]);
  await shop.api.put('/price-levels/pl_wholesale', { is_default: true });
  expect(await levels()).toEqual([
    { ...RETAIL, is_default: false },
    { ...WHOLESALE, is_default: true },
  ]);
  await shop.api.put('/price-levels/pl_retail', { is_active: false });
  expect(await levels()).toEqual([{ ...WHOLESALE, is_default: true }]);
});

const missing = { response: { status: 404, data: { message: 'Price level not found.' } } };
test.each([
  ['post', '', {}, refusal('The name field is required.', 'name')],
  ['post', '', { name: ' ', markup_percent: 'x' }, refusal('The name field is required.', 'name')],
  [
    'post',
    '',
    { name: 'Dealer', markup_percent: 'x' },
    refusal('The markup percent field must be a number.', 'markup_percent'),
  ],
  [
    'post',
    '',
    { name: 'Dealer', markup_percent: '1e300' },
    refusal('The markup percent is too large.', 'markup_percent'),
  ],
  ['post', '', { name: 'RETAIL' }, refusal('A price level named “RETAIL” already exists.')],
  [
    'post',
    '',
    { name: 'Dealer', is_default: true, is_active: false },
    refusal('Pick another default level before disabling this one.'),
  ],
  ['put', '/none', { name: '' }, missing],
  [
    'put',
    '/pl_wholesale',
    { name: 'Dealer', is_active: false },
    refusal('Customers use this level — move them first.'),
  ],
  ['put', '/pl_retail', { code: 'R', is_active: 0 }, refusal('Pick another default level before disabling this one.')],
  ['delete', '/none', {}, missing],
  ['delete', '/pl_retail', {}, refusal('Pick another default level before deleting this one.')],
  ['delete', '/pl_wholesale', {}, refusal('1 customer use this price level. Move them to another level first.')],
])('%s %s with %j is refused before anything is written', async (method, path, data, reason) => {
  await addCustomer('Ana', 'pl_wholesale');
  await shop.db.exec(`
    CREATE TRIGGER added BEFORE INSERT ON price_levels BEGIN SELECT RAISE(ABORT, 'too early'); END;
    CREATE TRIGGER changed BEFORE UPDATE ON price_levels BEGIN SELECT RAISE(ABORT, 'too early'); END`);
  const refused = shop.api.request({ method, url: `/price-levels${path}`, data });
  await expect(refused).rejects.toMatchObject(reason);
  expect(await levels()).toEqual([RETAIL, WHOLESALE]);
  expect(await productChangedAt()).toBe(MONDAY);
});

test('a level is deleted with its prices once no customer uses it', async () => {
  await addCustomer('Ana', 'pl_wholesale');
  await addCustomer('Ben', 'pl_wholesale');
  const remove = () => shop.api.delete<unknown>('/price-levels/pl_wholesale');
  const message = '2 customers use this price level. Move them to another level first.';
  await expect(remove()).rejects.toMatchObject(refusal(message));
  await shop.db.run('UPDATE customers SET price_level_id = NULL');
  expect((await remove()).data).toEqual({ message: 'Price level deleted.' });
  expect(await levels()).toEqual([RETAIL]);
  expect(await shop.db.all('SELECT * FROM product_prices')).toEqual([]);
  expect(await productChangedAt()).toBe(TUESDAY);
});
