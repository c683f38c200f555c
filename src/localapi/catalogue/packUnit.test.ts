import { expect, test } from 'vitest';

import { packUnit } from './packUnit';

test.each([
  ['as it is bought', [6, 12], 12, null, 'box of 12', 12],
  ['the smallest when none is as it is bought', [6, 24], 12, null, 'box of 6', 6],
  ['as it is bought when none is defined', [], 12, ' dozen ', 'dozen', 12],
  ['without a name', [], 12, ' ', 'pack', 12],
  ['none when it is bought singly', [], 1, 'piece', undefined, undefined],
])('the pack sold: %s', (_name, defined, purchase_pack_size, purchase_pack_unit, name, packSize) => {
  const uoms = defined.map((size) => ({
    uomId: `u${size}`,
    name: `box of ${size}`,
    packSize: size,
    explicitPrice: null,
  }));
  const unit = packUnit(uoms, { purchase_pack_size, purchase_pack_unit });
  expect([unit?.name, unit?.packSize]).toEqual([name, packSize]);
});
