import { afterEach, beforeEach, expect, test } from 'vitest';

import { setKv } from '@/devicedb/kv';
import { openShop, type Shop } from '@/testing/shop';

import { nextRef, nextRefTx } from './sequences';

let shop: Shop;
beforeEach(async () => {
  shop = await openShop();
});
afterEach(() => shop.close());

test('each prefix counts for itself, also for documents numbered at once', async () => {
  const refs = await Promise.all([nextRef(shop.db, 'GR'), nextRef(shop.db, 'GR'), nextRef(shop.db, 'SI')]);
  expect(refs).toEqual(['GR-000001', 'GR-000002', 'SI-000001']);
});

test('a document that fails gives its number back', async () => {
  const sale = shop.db.transaction(async (tx) => {
    await nextRefTx(tx, 'SI');
    throw new Error('No stock');
  });
  await expect(sale).rejects.toThrow('No stock');
  expect(await nextRef(shop.db, 'SI')).toBe('SI-000001');
});

test.each([
  ['999999', 'GR-1000000'],
  ['text', 'GR-000001'],
])('after the counter %s comes %s', async (counter, ref) => {
  await setKv(shop.db, 'seq:GR', counter);
  expect(await nextRef(shop.db, 'GR')).toBe(ref);
});
