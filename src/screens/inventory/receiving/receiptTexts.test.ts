import { expect, test } from 'vitest';

import { mapDetailLine } from '@/client/inventory/goodsReceipts';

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

test('new prices are told by the selling price, or else by the first level', () => {
  const price_levels = [{ price_level_id: 'whs', price: 11 }];
  const note = (price_update: object) => priceNote(line({ price_update }), true);
  expect(note({ selling_price: 12, price_levels: [] })).toBe('Retail → ₱12.00');
  expect(note({ selling_price: 12, price_levels })).toBe('Retail → ₱12.00 · 1 tier');
  expect(note({ selling_price: null, price_levels })).toBe('Retail → ₱11.00 · 1 tier');
  expect(priceNote(line({ price_update: { selling_price: 12 } }), false)).toBe('Retail updated → ₱12.00');
  expect(priceNote(line({}), true)).toBeNull();
});
