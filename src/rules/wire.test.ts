import { expect, test } from 'vitest';

import { bool, metaPageOf, num, pageOf, str } from './wire';

test('loose reply values', () => {
  expect(['2.5', '', null, 'x', Infinity, true, [5], { toString: 'x' }].map(num)).toEqual([2.5, 0, 0, 0, 0, 1, 0, 0]);
  expect([' a ', '  ', 5, null].map(str)).toEqual([' a ', null, null, null]);
  expect([null, undefined, 1, 'true', 'TRUE', 'yes', '0'].map((value) => bool(value, true))).toEqual([
    true,
    true,
    true,
    true,
    false,
    false,
    false,
  ]);
});

test('pages come from an envelope or a bare list', () => {
  expect(pageOf([1, 2, 3], same)).toEqual({ rows: [1, 2, 3], page: 1, lastPage: 1, total: 3 });
  expect(pageOf({ data: ['a'], current_page: '2', last_page: 4, total: 31 }, same)).toEqual({
    rows: ['a'],
    page: 2,
    lastPage: 4,
    total: 31,
  });
  expect(pageOf(null, same)).toEqual({ rows: [], page: 1, lastPage: 1, total: 0 });
});

test.each([
  [
    { data: ['a'], meta: { current_page: 2, last_page: 4, total: 31 } },
    { rows: ['a'], page: 2, lastPage: 4, total: 31 },
  ],
  [{ data: ['a', 'b'] }, { rows: ['a', 'b'], page: 1, lastPage: 1, total: 2 }],
  [
    { data: null, meta: null },
    { rows: [], page: 1, lastPage: 1, total: 0 },
  ],
])('the page of a report %j', (reply, page) => {
  expect(metaPageOf(reply, same)).toEqual(page);
});

function same(raw: unknown) {
  return raw;
}
