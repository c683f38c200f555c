import { describe, expect, it, test } from 'vitest';

import type { PriceLevel } from '@/client/products/priceLevels';
import { priceFromMarkup } from '@/rules/markup';

import { mapDetailLine, mapReceipt, mapReceiptCounts, receiptBody, type ReceiptDraft } from './goodsReceipts';
import { baseQty, baseUnitCost, type ReceiptLine } from './ReceiptLine';
import {
  applyMarkup,
  BASE_PRICE_KEY,
  currentMarkup,
  linePriceUpdate,
  newPrices,
  priceProblem,
  priceRows,
} from './receiptPrices';

const LINE: ReceiptLine = {
  productId: 'p1',
  name: 'Syrup',
  sku: null,
  barcode: null,
  baseUnit: 'pc',
  packUnit: 'box',
  packSize: 12,
  trackBatches: false,
  uom: 'pack',
  qty: 2,
  unitCost: 120,
  lot: '',
  expiry: '',
  price: null,
  cur: { base: 10, tiers: { whs: 11 } },
  prevCost: 9,
};
const level = (id: string, isDefault = false, code: string | null = id): PriceLevel => ({
  id,
  name: `${id} price`,
  code,
  description: null,
  markupPercent: 0,
  sortOrder: 0,
  isDefault,
  isActive: true,
});
const LEVELS = [level('whs'), level('ret', true), level('new', false, null)];
const DRAFT: ReceiptDraft = {
  warehouseId: 'main',
  supplierId: null,
  supplierName: ' ',
  referenceNo: ' DR-1 ',
  receivedDate: '2026-03-01',
  notes: '',
  lines: [LINE],
};

const levelPrice = (id: string, price: number) => ({ price_level_id: id, price });
const sent = (draft: Partial<ReceiptDraft>) => JSON.parse(JSON.stringify(receiptBody({ ...DRAFT, ...draft })));

test('a pack of one is no pack, in stock, in cost and on the wire', () => {
  const single = { ...LINE, packSize: 1 };
  expect([baseQty(LINE), baseUnitCost(LINE), baseQty(single), baseUnitCost(single)]).toEqual([24, 10, 2, 120]);
  const [pack, base] = receiptBody({ ...DRAFT, lines: [LINE, single] }).items;
  expect(pack).toMatchObject({ quantity: 2, unit_cost: 120, receipt_uom: 'pack', pack_size: 12, unit: 'box' });
  expect(base).toMatchObject({ quantity: 2, unit_cost: 120, receipt_uom: 'base', unit: 'pc' });
  expect(base).not.toHaveProperty('pack_size');
});

test('a draft is sent without what is blank, and with the supplier it was given', () => {
  expect(sent({ lines: [] })).toEqual({
    reference_no: 'DR-1',
    received_date: '2026-03-01',
    warehouse_id: 'main',
    items: [],
  });
  expect(sent({ supplierName: ' Mercury ' })).toMatchObject({ supplier_name: 'Mercury' });
  expect(sent({ supplierId: 's1', supplierName: 'Mercury' })).toMatchObject({ supplier_id: 's1' });
  expect(sent({ supplierId: 's1', supplierName: 'Mercury' })).not.toHaveProperty('supplier_name');
});

describe('new prices', () => {
  it('stand on the default level first, or on the plain selling price', () => {
    expect(priceRows(LINE, LEVELS).map(({ code, cur, val }) => [code, cur, val])).toEqual([
      ['RET', 10, '10.00'],
      ['WHS', 11, '11.00'],
      ['NEW', null, ''],
    ]);
    expect(priceRows(LINE, [])).toMatchObject([{ key: BASE_PRICE_KEY, code: 'SELL', levelId: null }]);
  });

  it.each([
    [{ ret: '10' }, null],
    [{ ret: '10.004' }, null],
    [{ ret: 'ten' }, null],
    [
      { ret: '10.01', whs: '11.00' },
      { selling_price: 10.01, price_levels: [levelPrice('ret', 10.01)] },
    ],
    [{ ret: '1,200' }, { selling_price: 1200, price_levels: [levelPrice('ret', 1200)] }],
    [
      { ret: '', new: '8' },
      { selling_price: null, price_levels: [levelPrice('new', 8)] },
    ],
  ])('typed as %j are sent as %j', (typed, update) => {
    const price = newPrices(priceRows({ ...LINE, price: typed }, LEVELS), null);
    expect(linePriceUpdate({ ...LINE, price }, LEVELS)).toEqual(update);
  });

  it('are sent for the usual level too if they were typed before the levels were read', () => {
    const update = { selling_price: 12, price_levels: [levelPrice('ret', 12)] };
    expect(linePriceUpdate({ ...LINE, price: { [BASE_PRICE_KEY]: '12' } }, LEVELS)).toEqual(update);
  });

  it('stay at the levels that somebody may not see', () => {
    const { price } = mapDetailLine({
      price_update: { selling_price: 12, price_levels: [levelPrice('ret', 12), levelPrice('whs', 8)] },
    });
    const typed = (base: string) => newPrices(priceRows({ ...LINE, price: { [BASE_PRICE_KEY]: base } }, []), price);
    expect([typed('13'), typed('10')]).toEqual([{ [BASE_PRICE_KEY]: '13', whs: '8.00' }, { whs: '8.00' }]);
    expect(newPrices(priceRows({ ...LINE, price: { ret: '10', whs: '11' } }, LEVELS), price)).toBeNull();
  });

  it('are sent again as they were read, whatever the product costs by then', () => {
    const update = { selling_price: 10, price_levels: [levelPrice('ret', 10), levelPrice('off', 8)] };
    const { price } = mapDetailLine({ price_update: update });
    for (const levels of [LEVELS, []]) expect(linePriceUpdate({ ...LINE, price }, levels)).toEqual(update);
  });

  it.each([
    ['0', 'Enter a price above 0 for ret price'],
    ['-5', 'Enter a price above 0 for ret price'],
    ['ten', 'Enter a price above 0 for ret price'],
    ['10.125', 'Enter the price for ret price in whole centavos'],
    ['10.50', null],
    ['', null],
  ])('can be "%s": %j', (ret, problem) => {
    const [row] = priceRows({ ...LINE, price: { ret } }, LEVELS);
    expect(row && priceProblem(row)).toBe(problem);
    const [free] = priceRows({ ...LINE, cur: { base: 0, tiers: {} } }, LEVELS);
    expect(free && priceProblem(free)).toBeNull();
  });

  it('travel only for those who may set them', () => {
    const lines = [{ ...LINE, price: { [BASE_PRICE_KEY]: '12' } }];
    expect(receiptBody({ ...DRAFT, lines }, []).items[0]?.price_update).toEqual({
      selling_price: 12,
      price_levels: [],
    });
    expect(receiptBody({ ...DRAFT, lines }).items[0]?.price_update).toBeUndefined();
  });

  it('follow a markup on the new cost, each level in its ratio', () => {
    expect(applyMarkup(LINE, LEVELS, 25)).toEqual({ ret: '12.50', whs: '13.75' });
    const free = { ...LINE, cur: { base: 0, tiers: { whs: 11 } } };
    expect(applyMarkup(free, LEVELS, 25)).toEqual({ ret: '12.50', whs: '12.50' });
    expect([currentMarkup({ ...LINE, cur: { base: 13, tiers: {} } }), currentMarkup({ ...LINE, unitCost: 0 })]).toEqual(
      [30, 25],
    );
    expect(applyMarkup({ ...LINE, uom: 'base', unitCost: 2.7 }, LEVELS, 15)).toMatchObject({
      ret: priceFromMarkup(2.7, 15).toFixed(2),
    });
    const unreadable = { ...LINE, unitCost: Number.NaN };
    expect([applyMarkup(unreadable, LEVELS, 25), currentMarkup(unreadable)]).toEqual([{}, 25]);
  });
});

test('a receipt is read back, also from a reply with holes', () => {
  expect(mapReceipt({ id: 7, supplier_name: 'Mercury' })).toMatchObject({
    id: '7',
    supplier: 'Mercury',
    status: 'draft',
    total: 0,
    lines: null,
  });
  expect(mapReceiptCounts({ draft: 2, confirmed: '3' })).toEqual({ draft: 2, confirmed: 3, all: 5 });
  expect(mapDetailLine({ quantity: 2, unit_cost: 5 })).toMatchObject({ name: 'Product', price: null, lineTotal: 10 });
  // It changes nothing.
  expect(mapDetailLine({ price_update: { selling_price: 0 } }).price).toBeNull();
  expect(
    mapDetailLine({
      product_id: 'p1',
      product: {
        name: 'Syrup',
        purchase_pack_size: 12,
        track_batches: 1,
        selling_price: 10,
        priceLevels: [{ id: 'whs', pivot: { price: 9 } }, { price: 1 }],
      },
      pack_size: 0,
      expiry_date: '2027-01-31T00:00:00Z',
      price_update: { selling_price: 12, price_levels: [levelPrice('whs', 11)] },
    }),
  ).toMatchObject({
    packSize: 12,
    trackBatches: true,
    expiry: '2027-01-31',
    price: { [BASE_PRICE_KEY]: '12.00', whs: '11.00' },
    cur: { base: 10, tiers: { whs: 9 } },
    prevCost: null,
  });
});
