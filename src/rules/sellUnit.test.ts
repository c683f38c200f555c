/*
 * Checks that whole packs are rounded down, that a hair under 6 still fills three packs of 2, and
 * that a pack size of 0 gives 0.
 */
import { expect, test } from 'vitest';

import { unitCeiling } from './sellUnit';

test.each([
  [5, 2, 2],
  [6 - 1e-10, 2, 3],
  [6, 0, 0],
])('%d base units hold whole packs of %d: %d', (baseQty, packSize, packs) => {
  expect(unitCeiling(baseQty, packSize)).toBe(packs);
});
