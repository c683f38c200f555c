import { expect, test } from 'vitest';

import { deletionNotice } from './bulkProducts';

test('one notice says how many products were deleted, and each reason once with those that stay', () => {
  expect(deletionNotice({ deleted: 2, skipped: [] })).toEqual(['success', '2 deleted']);
  const stocked = (name: string, left: string) => ({ id: name, name, reason: `Product still has ${left} in stock.` });
  const skipped = [stocked('Soap', '2.5'), { id: 'Ice', name: 'Ice', reason: 'On order.' }, stocked('Rice', '3')];
  const text = 'Product still has stock.\nSoap, Rice\nOn order.\nIce';
  expect(deletionNotice({ deleted: 2, skipped })).toEqual(['info', '2 deleted, 3 skipped', text, 10_000]);
});
