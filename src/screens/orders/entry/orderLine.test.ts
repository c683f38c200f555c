import { expect, test } from 'vitest';

import { pesos } from '@/rules/money';
import type { CatalogLot, CatalogVariant, PosCatalogProduct, PriceTier } from '@/rules/records/PosCatalogProduct';
import { catalogProduct } from '@/testing/catalogProduct';

import {
  batchesFor,
  computeLine,
  computeOrder,
  creditPreview,
  lineInput,
  linePrice,
  lineProblems,
  newLine,
  offersLots,
  withBatch,
  withOtherUnit,
  withVariant,
  type OrderEntryLine,
} from './orderLine';

const TODAY = '2026-03-02';
const NO_LEVELS = { customer: null, order: null };

function tier(id: string, price: number, isDefault = false): PriceTier {
  return { price_level_id: id, name: id, code: null, price, is_default: isDefault };
}

function lot(id: string, expiry: string | null, remaining = 10): CatalogLot {
  return { id, lot_number: id, expiry_date: expiry, remaining_quantity: remaining };
}

function line(product: Partial<PosCatalogProduct> = {}, change: Partial<OrderEntryLine> = {}): OrderEntryLine {
  return { ...newLine(catalogProduct('soap', product), 'one', TODAY), ...change };
}

test.each<[string, OrderEntryLine[], number]>([
  [
    'two lines of 0.75 kg at 85.50',
    [line({ price: 85.5 }, { qty: '0.75' }), line({ price: 85.5 }, { qty: '.75' })],
    128.26,
  ],
  ['5 % off 20.50', [line({ price: 20.5 }, { discV: '5' })], 19.47],
  ['more off than it costs', [line({ price: 200 }, { discT: 'amt', discV: '500' })], 0],
  ['more than all of it off', [line({ price: 200 }, { discV: '150' })], 0],
  ['a line that can’t be read beside one that can', [line(), line({}, { price: '1,5' })], 10],
])('%s comes to what the backend charges', (_, lines, total) => {
  expect(pesos(computeOrder(lines, NO_LEVELS).total)).toBe(total);
});

const TIERS = [tier('retail', 10, true), tier('wholesale', 8), tier('dealer', 7)];

test.each([
  ['the customer’s level', { customer: 'dealer', order: 'wholesale' }, 7, 'dealer'],
  ['the level of orders', { customer: null, order: 'wholesale' }, 8, 'wholesale'],
  ['the default for a level that is gone', { customer: 'gone', order: null }, 10, 'retail'],
])('a line sells at %s', (_, levels, price, id) => {
  const sold = line({ price_tiers: TIERS });
  expect(lineInput(sold, levels)).toMatchObject({ unitPrice: price, priceLevelId: id });
  expect(lineInput({ ...sold, uom: 'pack' }, levels)).toMatchObject({ unitPrice: 24 * price, priceLevelId: id });
  expect(lineInput({ ...sold, price: price.toFixed(2) }, levels)).toMatchObject({ priceLevelId: id });
  expect(lineInput({ ...sold, price: '9.01' }, levels)).toMatchObject({ unitPrice: 9.01, priceLevelId: null });
});

const VARIANTS = { has_variants: true, click_type: 'variant' } as const;
const RED: CatalogVariant = {
  id: 'red',
  name: 'Red',
  price: 12,
  price_tiers: [],
  available_stock: 3,
  sku: null,
  barcode: null,
  has_batches: true,
  pool_batch_id: null,
  batches: [lot('r', null)],
};

test.each([
  ['a product without a default tier', line({ price_tiers: [tier('wholesale', 8)] }), 10, null],
  ['a variant without tiers', line({ ...VARIANTS, price_tiers: TIERS }, { variant: RED }), 12, null],
  [
    'a variant with tiers',
    line({ ...VARIANTS, price_tiers: TIERS }, { variant: { ...RED, price_tiers: [tier('retail', 11, true)] } }),
    11,
    'retail',
  ],
])('%s sells at its own price to a customer without a level', (_, sold, price, id) => {
  expect(lineInput(sold, NO_LEVELS)).toMatchObject({ unitPrice: price, priceLevelId: id });
});

test('a typed price is sent as the page counts it, in whole centavos', () => {
  const typed = line({ total_stock: 200 }, { price: '8.333', qty: '120' });
  expect(lineInput(typed, NO_LEVELS).unitPrice).toBe(8.33);
  expect(computeLine(typed, NO_LEVELS)?.lineTotal).toBe(99_960);
});

test('a typed price that can’t be read is no price, and no 0', () => {
  const typed = line({}, { price: '12.5.0' });
  expect(linePrice(typed, NO_LEVELS)).toMatchObject({ isManual: true, unitPrice: null });
  expect(computeLine(typed, NO_LEVELS)).toBeNull();
});

test('a lot that expires first is offered first, one that has expired not at all', () => {
  const batches = [lot('none', null), lot('later', '2026-12-31'), lot('today', TODAY), lot('gone', '2026-03-01')];
  const product = catalogProduct('syrup', { click_type: 'batch', batches: [...batches, lot('empty', null, 0)] });
  const added = newLine(product, 'one', TODAY);
  expect(batchesFor(added, TODAY).map(({ id }) => id)).toEqual(['today', 'later', 'none']);
  expect(added.batch?.id).toBe('today');
});

test.each<[string, Partial<PosCatalogProduct>, boolean]>([
  ['beside a larger stock without one', { track_batches: true, batches: [lot('a', null)] }, true],
  ['of goods whose lots are all gone', { track_batches: true, batches: [lot('a', null, 0)] }, false],
  ['of goods that once had some', { batches: [lot('a', null)] }, false],
])('a lot %s: can it be chosen?', (_, product, isOffered) => {
  expect(offersLots(line(product), TODAY)).toBe(isOffered);
});

const LOTS = { click_type: 'batch', batches: [lot('a', null, 10)], total_stock: 5 } as const;

test.each<[string, OrderEntryLine, string[]]>([
  ['a sound line', line(), []],
  ['no quantity', line({}, { qty: '' }), ['Quantity must be above zero.']],
  ['an unreadable quantity', line({}, { qty: '1,5' }), ['The quantity isn’t a number.']],
  [
    'an unreadable price and discount',
    line({}, { price: '1,5', discV: '1.2.3' }),
    ['The unit price isn’t an amount.', 'The discount isn’t a number.'],
  ],
  [
    'more packs than there are',
    line({ total_stock: 50 }, { uom: 'pack', qty: '3' }),
    ['Only 2 boxes in stock - 3 needed.'],
  ],
  [
    'a lot of which drafts hold a part',
    line({ ...LOTS, batches: [...LOTS.batches] }, { qty: '6' }),
    ['Only 5 pcs in this lot - 6 needed.'],
  ],
  ['more than was weighed', line({ total_stock: 1.126 }, { qty: '1.13' }), ['Only 1.126 pcs in stock - 1.13 needed.']],
  ['a service', line({ is_trackable: false, total_stock: 0 }, { qty: '99' }), []],
  [
    'a lot that was chosen on its last day',
    line({ click_type: 'batch', batches: [lot('a', TODAY)] }, { batch: lot('a', '2026-03-01') }),
    ['Lot a has expired.'],
  ],
  ['no lot left', line({ click_type: 'batch' }), ['soap has no sellable lot.']],
  ['no variant yet', line(VARIANTS, { qty: '999' }), ['Pick a variant for soap.']],
  ['too high a discount', line({}, { discV: '150' }), ['Discount max 100%.']],
])('%s: its problems', (_, entered, problems) => expect(lineProblems(entered, TODAY)).toEqual(problems));

test('another unit or variant starts anew, another lot keeps what it can hold', () => {
  const typed = line({}, { qty: '7', price: '9', discV: '5' });
  expect(withOtherUnit(typed)).toMatchObject({ uom: 'pack', qty: '1', price: null, discV: '5' });
  const red = withVariant(typed, RED, TODAY);
  expect(red).toMatchObject({ qty: '1', price: null, batch: { id: 'r' } });
  expect(lineInput(red, NO_LEVELS)).toMatchObject({ variantId: 'red', productBatchId: 'r', unitPrice: 12 });
  expect(withBatch(typed, lot('small', null, 4)).qty).toBe('4');
  expect(withBatch(typed, lot('large', null, 40)).qty).toBe('7');
});

test.each([
  [1000, 800, 150, { left: 200, after: 50, over: false, tone: 'warning' }],
  [1000, 800, 250, { left: 200, after: -50, over: true, tone: 'danger', pctOrder: 20 }],
  [1000, 0, 500, { after: 500, tone: 'ok', pctBal: 0, pctOrder: 50 }],
  [null, 800, 150, null],
  [0, 800, 150, null],
])('a limit of %s with %s owed and an order of %s', (limit, balance, total, credit) => {
  const preview = creditPreview(limit, balance, total);
  if (credit === null) expect(preview).toBeNull();
  else expect(preview).toMatchObject(credit);
});
