import { afterEach, beforeEach, expect, test } from 'vitest';

import { getKv, setKv } from '@/devicedb/kv';
import { insertRow } from '@/devicedb/rows';
import { parseJsonObject } from '@/rules/jsonObject';
import { addProduct } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';

let shop: Shop;

beforeEach(async () => {
  shop = await openShop();
});
afterEach(() => shop.close());

async function snapshot() {
  return (await shop.api.get<{ data: { id: string; version: number } }>('/pos/price-snapshot')).data.data;
}

async function storedHash() {
  await snapshot();
  return parseJsonObject(await getKv(shop.db, 'price_snapshot'))?.hash;
}

test('the fingerprint covers the prices in the order of their ids, including stored prices of inactive levels', async () => {
  expect(await storedHash()).toBe('260c9112');
  await addProduct(shop.db, 'soap', { selling_price: 1000 });
  await addProduct(shop.db, 'rice', { selling_price: 4500 });
  await addProduct(shop.db, 'gone', { selling_price: 800, deleted_at: '2026-03-01T00:00:00Z' });
  expect(await storedHash()).toBe('1598c4b4');
  const price = (productId: string, levelId: string, centavos: number) =>
    insertRow(shop.db, 'product_prices', { product_id: productId, price_level_id: levelId, price: centavos });
  await price('soap', 'pl_wholesale', 900);
  await price('soap', 'pl_retail', 5);
  await price('gone', 'pl_wholesale', 700);
  expect(await storedHash()).toBe('572411e');
});

test('the version goes up with every change that a request notices', async () => {
  await addProduct(shop.db, 'soap', { selling_price: 1000 });
  const first = await snapshot();
  expect(first).toEqual({ id: expect.any(String), version: 1, created_at: '2026-03-02T01:00:00.000Z' });
  shop.at('2026-03-03T09:00:00+08:00');
  await shop.db.run('UPDATE products SET selling_price = 1100');
  await shop.db.run('UPDATE products SET selling_price = 1000');
  expect(await snapshot()).toEqual(first);

  await shop.db.run('UPDATE products SET is_active = 0');
  const [second, overlapping] = await Promise.all([snapshot(), snapshot()]);
  expect(second).toMatchObject({ version: 2, created_at: '2026-03-03T01:00:00.000Z' });
  expect(second.id).not.toBe(first.id);
  expect(overlapping).toEqual(second);
});

test.each(['{', '{}', '{"hash":"1","id":"x","created_at":"","version":"9"}'])(
  'after the unreadable record %s the count starts again',
  async (record) => {
    await setKv(shop.db, 'price_snapshot', record);
    expect(await snapshot()).toMatchObject({ version: 1 });
  },
);
