import { expect, test } from 'vitest';

import { mapProduct } from '@/client/products/products';

import { newLine, typedCost, withOtherUnit, withProduct } from './EntryLine';

const RICE = mapProduct({
  id: 'rice',
  name: 'Rice',
  cost_price: 40,
  purchase_pack_unit: 'sack',
  purchase_pack_size: 3,
});
const SYRUP = mapProduct({ id: 'syrup', name: 'Syrup', track_batches: true });

test('a product added again counts up, but each lot gets a line of its own', () => {
  const lines = [RICE, SYRUP, RICE, SYRUP, RICE].reduce(withProduct, []);
  expect(lines.map(({ name, qty }) => [name, qty])).toEqual([
    ['Rice', 3],
    ['Syrup', 1],
    ['Syrup', 1],
  ]);
  expect(new Set(lines.map(({ uid }) => uid)).size).toBe(3);
});

test.each([
  ['1,200', '3600.00'],
  ['0.11', '0.33'],
  ['', ''],
  ['12o', '12o'],
])('the cost "%s" follows the unit, as "%s" per pack of 3, and comes back as typed', (typed, perPack) => {
  const line = { ...newLine(RICE), ...typedCost(typed) };
  const pack = withOtherUnit(line);
  expect([pack.uom, pack.costTxt, pack.qty]).toEqual(['pack', perPack, 1]);
  expect(withOtherUnit(pack)).toMatchObject({ uom: 'base', costTxt: typed });
  expect(withOtherUnit({ ...line, packSize: 1 })).toMatchObject({ uom: 'base' });
});

test('a cost per pack outlives a double tap on its unit, until another is typed', () => {
  const pack = { ...withOtherUnit(newLine(RICE)), ...typedCost('1') };
  const piece = withOtherUnit(pack);
  expect([piece.costTxt, withOtherUnit(piece).costTxt]).toEqual(['0.33', '1']);
  expect(withOtherUnit({ ...piece, ...typedCost('0.34') }).costTxt).toBe('1.02');
});

test('a saved line marked as a pack of one counts as a base line', () => {
  expect(withOtherUnit({ ...newLine(RICE), uom: 'pack', ...typedCost('1') })).toMatchObject({ costTxt: '0.33' });
});
