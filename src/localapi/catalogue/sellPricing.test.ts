import { afterEach, beforeEach, expect, test } from 'vitest';

import { insertRow } from '@/devicedb/rows';
import { addProduct } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';

import { getCustomerPriceLevelId } from './priceLevels';
import { loadSellPricing, saveLevelPricesTx } from './sellPricing';

let shop: Shop;

beforeEach(async () => {
  shop = await openShop();
  await addProduct(shop.db, 'soap');
  await addProduct(shop.db, 'rice');
});
afterEach(() => shop.close());

function savePrices(productId: string, prices: Record<string, number | null>) {
  return shop.db.transaction((tx) => saveLevelPricesTx(tx, productId, new Map(Object.entries(prices))));
}

async function storedPrices() {
  return (await loadSellPricing(shop.db)).levelPricesByProduct;
}

test('a cart gets the prices of its own products, smallest pack first', async () => {
  const pack = (id: string, productId: string, size: number, rest = {}) =>
    insertRow(shop.db, 'product_uoms', { id, product_id: productId, name: id, pack_size: size, ...rest });
  await pack('case', 'soap', 144);
  await pack('box', 'soap', 12, { price: 11_000 });
  await pack('old', 'soap', 6, { is_active: 0 });
  await pack('sack', 'rice', 50);
  await savePrices('soap', { pl_wholesale: 900 });
  await savePrices('rice', { pl_wholesale: 4500 });

  const pricing = await loadSellPricing(shop.db, ['soap', 'gone']);
  expect(pricing.defaultLevelId).toBe('pl_retail');
  expect(pricing.levels.map(({ id }) => id)).toEqual(['pl_retail', 'pl_wholesale']);
  expect(pricing.levelPricesByProduct).toEqual(new Map([['soap', new Map([['pl_wholesale', 900]])]]));
  expect(pricing.uomsByProduct).toEqual(
    new Map([
      [
        'soap',
        [
          { uomId: 'box', name: 'box', packSize: 12, explicitPrice: 11_000 },
          { uomId: 'case', name: 'case', packSize: 144, explicitPrice: null },
        ],
      ],
    ]),
  );
  expect([...(await loadSellPricing(shop.db)).uomsByProduct.keys()]).toEqual(['soap', 'rice']);
});

test('saved prices replace those of the active levels, and inactive levels keep theirs', async () => {
  await insertRow(shop.db, 'price_levels', { id: 'dealer', name: 'Dealer', sort_order: 2 });
  await savePrices('soap', { pl_wholesale: 900, dealer: 800 });
  await shop.api.put('/price-levels/dealer', { is_active: false });
  await savePrices('soap', { pl_wholesale: null });
  expect(await storedPrices()).toEqual(new Map([['soap', new Map([['dealer', 800]])]]));
  await savePrices('soap', { pl_wholesale: 950, dealer: 850 });
  const saved = new Map([['soap', new Map(Object.entries({ pl_wholesale: 950, dealer: 850 }))]]);
  expect(await storedPrices()).toEqual(saved);
  await expect(savePrices('soap', { dealer: 700, pl_wholesale: 0 })).rejects.toThrow(
    'Level prices must be above zero.',
  );
  expect(await storedPrices()).toEqual(saved);
});

test('a price stored for the default level never beats the selling price', async () => {
  await savePrices('soap', { pl_retail: 500, pl_wholesale: 900 });
  expect(await storedPrices()).toEqual(new Map([['soap', new Map([['pl_wholesale', 900]])]]));
  await shop.api.put('/price-levels/pl_wholesale', { is_default: true });
  expect(await storedPrices()).toEqual(new Map([['soap', new Map([['pl_retail', 500]])]]));
  await savePrices('soap', {});
  await shop.api.put('/price-levels/pl_retail', { is_default: true });
  expect(await storedPrices()).toEqual(new Map([['soap', new Map([['pl_wholesale', 900]])]]));
});

test.each([
  ['ana', 'pl_wholesale'],
  ['ben', null],
  ['nobody', undefined],
])('%s buys at the level %s', async (id, levelId) => {
  const now = new Date().toISOString();
  await insertRow(shop.db, 'customers', {
    id: 'ana',
    name: 'Ana',
    price_level_id: 'pl_wholesale',
    created_at: now,
    updated_at: now,
  });
  await insertRow(shop.db, 'customers', { id: 'ben', name: 'Ben', created_at: now, updated_at: now });
  expect(await getCustomerPriceLevelId(shop.db, id)).toBe(levelId);
});
