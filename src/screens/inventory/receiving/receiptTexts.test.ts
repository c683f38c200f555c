import { expect, test } from 'vitest';

import { mapDetailLine } from '@/client/inventory/goodsReceipts';
import { BASE_PRICE_KEY } from '@/client/inventory/receiptPrices';
import { mapPriceLevel } from '@/client/products/priceLevels';

import { expiryFlag, priceNote, qtyParts } from './receiptTexts';

const line = (item: object) =>
  mapDetailLine({ product: { base_unit: 'pc', purchase_pack_unit: 'box' }, unit_cost: 1200, ...item });

test.each([
  [{ quantity: 1 }, ['1 pc', '', '₱1,200.00']],
  [{ quantity: 1.5 }, ['1.50 pcs', '', '₱1,200.00']],
  [{ quantity: 2, pack_size: 24, receipt_uom: 'pack' }, ['2 boxes', '= 48 pcs', '₱1,200.00/box']],
  [{ quantity: 2, pack_size: 1, receipt_uom: 'pack' }, ['2 pcs', '', '₱1,200.00']],
  [{ quantity: 2, product: {} }, ['2', '', '₱1,200.00']],
])('%j reads %j', (item, texts) => {
  expect(Object.values(qtyParts(line(item)))).toEqual(texts);
});

test.each([
  ['2026-02-28', 'Expired'],
  ['2026-03-01', 'In 0 days'],
  ['2026-03-02', 'In 1 day'],
  ['2026-04-30', 'In 60 days'],
  ['2026-05-01', undefined],
  ['', undefined],
])('a lot that expires on "%s" is flagged "%s"', (expiry, label) => {
  expect(expiryFlag(expiry, '2026-03-01')?.label).toBe(label);
});

const LEVELS = [mapPriceLevel({ id: 'ret', name: 'Shelf' }), mapPriceLevel({ id: 'whs', name: 'Wholesale' })];

test.each([
  [{ [BASE_PRICE_KEY]: '12' }, 'Retail → ₱12.00', 'Retail updated → ₱12.00'],
  [{ [BASE_PRICE_KEY]: '12', whs: '11' }, 'Retail → ₱12.00 · 1 tier', 'Retail updated → ₱12.00 · 1 tier'],
  [{ whs: '11' }, 'Wholesale → ₱11.00 · 1 tier', 'Wholesale updated → ₱11.00 · 1 tier'],
  [{ off: '9' }, 'Price → ₱9.00 · 1 tier', 'Price updated → ₱9.00 · 1 tier'],
])('new prices %j are told as "%s"', (prices, planned, done) => {
  expect([priceNote(prices, true, LEVELS), priceNote(prices, false, LEVELS)]).toEqual([planned, done]);
});
