import { afterEach, beforeEach, expect, test } from 'vitest';

import { addProduct } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';

import { fetchGlobalSearch } from './globalSearch';

let shop: Shop;

beforeEach(async () => {
  shop = await openShop();
});
afterEach(() => shop.close());

test('searches run one after the other, and one that nobody waits for any more is never sent', async () => {
  await addProduct(shop.db, 'Soap', { selling_price: 2550 });
  const sent: unknown[] = [];
  shop.api.interceptors.request.use((config) => {
    sent.push(config.params);
    return config;
  });
  const left = new AbortController();
  const searches = [
    fetchGlobalSearch({ text: 'soap' }),
    fetchGlobalSearch({ text: 'soa' }, left.signal),
    fetchGlobalSearch({ text: 'salt', type: 'products' }),
  ];
  left.abort();
  const answers = await Promise.allSettled(searches);
  expect(answers.map(({ status }) => status)).toEqual(['fulfilled', 'rejected', 'fulfilled']);
  expect(sent).toEqual([{ q: 'soap' }, { q: 'salt', type: 'products' }]);
  const soap = { id: 'Soap', title: 'Soap', subtitle: null, value: 25.5, status: 'active', kind: 'product' };
  await expect(searches[0]).resolves.toContainEqual({
    type: 'products',
    count: 1,
    rows: [{ ...soap, target: 'products' }],
  });
});
