import { afterEach, beforeEach, expect, test } from 'vitest';

import type { NearExpiryRow, StockReportRow } from '@/rules/records/ReportRecords';
import { addLot, addProduct } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';

import { inventoryReport, listStockLevels } from './stockFigures';

let shop: Shop;
beforeEach(async () => {
  shop = await openShop({ at: '2025-03-01T04:00:00.000Z' });
  await addProduct(shop.db, 'Owed', { onHand: -4, avgCost: 5000 });
  await addProduct(shop.db, 'Empty', { reorderPoint: 10 });
  await addProduct(shop.db, 'low', { onHand: 10, reorderPoint: 10, avgCost: 250, sku: 'SKU-7' });
  await addProduct(shop.db, 'Plenty', { onHand: 2.5, avgCost: 101 });
  await addProduct(shop.db, 'Service', { is_trackable: 0 });
  await addProduct(shop.db, 'Gone', { is_active: 0, onHand: 1 });
  await addLot(shop.db, 'expired', 'Plenty', 1, { expiry_date: '2025-02-28' });
  await addLot(shop.db, 'today', 'Plenty', 1.5, { expiry_date: '2025-03-01' });
  await addLot(shop.db, 'last', 'Plenty', 1, { expiry_date: '2025-03-31' });
  await addLot(shop.db, 'later', 'Plenty', 1, { expiry_date: '2025-04-01' });
  await addLot(shop.db, 'empty', 'Plenty', 0, { expiry_date: '2025-03-02' });
  await addLot(shop.db, 'never', 'Plenty', 1);
});
afterEach(() => shop.close());

async function report<T>(path: string, params = {}): Promise<T> {
  return (await shop.api.get<T>(`/reports/inventory/${path}`, { params })).data;
}

test('the summary counts each product once', async () => {
  expect(await report('summary')).toEqual({
    total_products: 4,
    total_skus: 4,
    low_stock_count: 1,
    out_of_stock_count: 2,
    near_expiry_count: 2,
    total_stock_value: 27.53,
  });
});

test.each([
  [{}, ['Empty', 'low', 'Owed', 'Plenty']],
  [{ status: 'out' }, ['Empty', 'Owed']],
  [{ status: 'low' }, ['low']],
  [{ status: 'ok' }, ['Plenty']],
  [{ status: 'all' }, []],
  [{ search: 'sku-7' }, ['low']],
  [{ per_page: 3, page: 2 }, ['Plenty']],
])('the stock levels with %j', async (params, names) => {
  const { data } = await report<{ data: StockReportRow[] }>('stock-levels', params);
  expect(data.map(({ product_name }) => product_name)).toEqual(names);
});

test('a stock level has its value and its reorder point', async () => {
  const { data } = await report<{ data: StockReportRow[] }>('stock-levels');
  const levels = data.map((level) => [level.qty_on_hand, level.reorder_point, level.stock_value, level.status]);
  expect(levels).toEqual([
    [0, 10, 0, 'out'],
    [10, 10, 25, 'low'],
    [-4, null, 0, 'out'],
    [2.5, null, 2.53, 'ok'],
  ]);
});

test.each([
  [undefined, ['expired', 'today', 'last']],
  ['0', ['expired', 'today', 'last']],
  ['soon', ['expired', 'today', 'last']],
  ['-5', ['expired', 'today']],
  ['31 days', ['expired', 'today', 'last', 'later']],
])('the lots that expire within %s days', async (days, lots) => {
  const { data } = await report<{ data: NearExpiryRow[] }>('near-expiry', { days });
  expect(data.map(({ batch_id }) => batch_id)).toEqual(lots);
  expect(data[0]).toMatchObject({ days_until_expiry: -1, expiry_date: '2025-02-28', remaining_quantity: 1 });
});

test.each([
  [{}, ['Empty', 'low', 'Owed', 'Plenty']],
  [{ lowOnly: true }, ['Empty', 'low']],
  [{ search: ' sku-7 ' }, ['low']],
  [{ limit: 2, offset: 1 }, ['low', 'Owed']],
])('the offered stock levels with %j', async (filter, names) => {
  expect((await listStockLevels(shop.db, filter)).map(({ name }) => name)).toEqual(names);
});

test('the whole report counts empty shelves as low too, and values what has expired', async () => {
  await shop.db.run("UPDATE product_batches SET unit_cost = 101, qty_remaining = 2.5 WHERE id = 'expired'");
  const { summary, low, expiring, expiredValue } = await inventoryReport(shop.db);
  expect(summary).toMatchObject({ skuCount: 4, totalValue: 2753, lowCount: 2, outCount: 2 });
  expect(low.map(({ name, qtyOnHand, stockValue, isLow }) => [name, qtyOnHand, stockValue, isLow])).toEqual([
    ['Empty', 0, 0, true],
    ['low', 10, 2500, true],
  ]);
  expect(expiring.map(({ batchId, daysLeft, expired }) => [batchId, daysLeft, expired])).toEqual([
    ['expired', -1, true],
    ['today', 0, false],
    ['last', 30, false],
  ]);
  expect(expiredValue).toBe(253);
  expect(await listStockLevels(shop.db, { search: 'Plenty' })).toMatchObject([
    { nearestExpiry: '2025-02-28', trackBatches: false, avgCost: 101, baseUnit: 'pc' },
  ]);
});
