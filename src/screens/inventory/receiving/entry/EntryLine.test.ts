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
  ['1,200', '3600.00', '1200.00'],
  ['0.11', '0.33', '0.11'],
  ['', '', ''],
  ['12o', '12o', '12o'],
])('the cost "%s" follows the unit: "%s" per pack of 3, "%s" back', (typed, perPack, perPiece) => {
  const line = { ...newLine(RICE), ...typedCost(typed) };
  const pack = withOtherUnit(line);
  expect([pack.uom, pack.costTxt, pack.qty]).toEqual(['pack', perPack, 1]);
  expect(withOtherUnit(pack)).toMatchObject({ uom: 'base', costTxt: perPiece });
  expect(withOtherUnit({ ...line, packSize: 1 })).toMatchObject({ uom: 'base' });
});

test('a saved line marked as a pack of one counts as a base line', () => {
  expect(withOtherUnit({ ...newLine(RICE), uom: 'pack', ...typedCost('1') })).toMatchObject({ costTxt: '0.33' });
});
