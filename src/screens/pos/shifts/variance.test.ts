import { expect, test } from 'vitest';

import { closingNotice, varianceOf, varianceText } from './variance';

test.each([
  [500, 500, 'Balanced', 'Drawer balanced — no variance.'],
  [499.996, 500, 'Balanced', 'Drawer balanced — no variance.'],
  [0.3, 0.1, 'Over 0.20', 'Cash variance: +0.20'],
  [1000, 2234.5, 'Short 1,234.50', 'Cash variance: -1,234.50'],
])('%d counted instead of %d', (counted, expected, words, notice) => {
  const variance = varianceOf(counted, expected);
  expect([varianceText(variance), closingNotice(variance)[2]]).toEqual([words, notice]);
});
