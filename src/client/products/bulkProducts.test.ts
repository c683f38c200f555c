import { expect, test } from 'vitest';

import { deletionNotice } from './bulkProducts';

const SKIPPED = [
  { id: 'Soap', name: 'Soap', reason: 'Product still has 2.5 in stock.' },
  { id: 'Ice', name: 'Ice', reason: 'On order.' },
  { id: 'Rice', name: 'Rice', reason: 'Product still has 3 in stock.' },
];

test('one notice says how many products were deleted, and each reason once with those that stay', () => {
  expect(deletionNotice({ deleted: 2, skipped: [] })).toEqual(['success', '2 deleted']);
  const text = 'Product still has stock.\nSoap, Rice\nOn order.\nIce';
  expect(deletionNotice({ deleted: 2, skipped: SKIPPED })).toEqual(['info', '2 deleted, 3 skipped', text, 10_000]);
});
