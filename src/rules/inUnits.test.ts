import { expect, test } from 'vitest';

import { inUnits } from './inUnits';

test.each([
  [1, 'pc', '1 pc'],
  [24, 'pc', '24 pcs'],
  [24, 'pcs', '24 pcs'],
  [3, 'Tablets', '3 Tablets'],
  [2, 'box', '2 boxes'],
  [2, 'glass', '2 glasses'],
  [2, 'Lens', '2 Lenses'],
  [2.5, 'pouch', '2.50 pouches'],
  [2, null, '2'],
])('%d of the unit %s: %s', (quantity, unit, written) => {
  expect(inUnits(quantity, unit)).toBe(written);
});
