import { expect, test } from 'vitest';

import { searchable, searchItems } from './searchItems';

const shelf = searchable([
  { id: '1', label: 'Paracetamol', sub: '500 mg' },
  { id: '2', label: 'Amoxicillin' },
]);

test.each([
  [' MG ', ['1']],
  ['paracetamol 500', ['1']],
  ['in', ['2']],
  ['undefined', []],
  ['', ['1', '2']],
  ['  ', ['1', '2']],
])('searching for "%s" finds %j', (search, ids) => {
  expect(searchItems(shelf, search).map(({ id }) => id)).toEqual(ids);
});
