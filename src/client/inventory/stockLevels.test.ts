import { afterEach, beforeEach, expect, test } from 'vitest';

import { addProduct } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';

import { fetchLowStockCount, fetchStockLevels, mapStockRow } from './stockLevels';

let shop: Shop;
beforeEach(async () => {
  shop = await openShop();
});
afterEach(() => shop.close());

async function names(query: Parameters<typeof fetchStockLevels>[0]) {
  return (await fetchStockLevels(query)).rows.map(({ name }) => name);
}

test('what is low or out is listed and counted', async () => {
  await addProduct(shop.db, 'Rice', { onHand: 3, reorderPoint: 5 });
  await addProduct(shop.db, 'Soap', { reorderPoint: 5 });
  await addProduct(shop.db, 'Milk', { onHand: 90, reorderPoint: 5 });
  expect(await names({})).toEqual(['Milk', 'Rice', 'Soap']);
  expect(await names({ filter: 'low' })).toEqual(['Rice']);
  expect(await names({ filter: 'out' })).toEqual(['Soap']);
  expect(await names({ search: 'mil', filter: '' })).toEqual(['Milk']);
  expect(await fetchLowStockCount()).toEqual({ low: 1, out: 1 });
});

test.each([
  ['a flag of the server wins', { qty_on_hand: 90, is_low: true }, { isLow: true, isOut: false }],
  ['at the reorder point', { qty_on_hand: '5', reorder_point: '5' }, { isLow: true }],
  ['without a reorder point', { qty_on_hand: 5, reorder_point: 0 }, { isLow: false }],
  [
    'nothing left is out, not low',
    { qty_on_hand: 0, reorder_point: 5 },
    { isLow: false, isOut: true, isNegative: false },
  ],
  ['sold more than there was', { qty_on_hand: -2 }, { isOut: true, isNegative: true, available: -2 }],
  ['a bare row', { id: 7 }, { id: '7', productId: '7', name: 'Product', code: null, warehouse: null }],
  ['codes', { product: { sku: 'A', barcode: ' ' } }, { sku: 'A', code: 'A' }],
])('a row: %s', (_, wire, model) => {
  expect(mapStockRow(wire)).toMatchObject(model);
});
