/*
 * Pins down how values from outside are read: single values fall back instead of throwing, records
 * and lists stay usable when parts are missing, and paging is found at the top of a reply or under
 * `meta`.
 */
import { expect, test } from 'vitest';

import { bool, metaPageOf, num, pageOf, record, rows, str } from './wire';

test('loose reply values', () => {
  // `Number` would turn `[5]` into 5 and would throw on `{ toString: 'x' }`, so `num` has to give
  // 0 for objects before it converts anything.
  expect(['2.5', '', null, 'x', Infinity, true, [5], { toString: 'x' }].map(num)).toEqual([2.5, 0, 0, 0, 0, 1, 0, 0]);
  expect([' a ', '  ', 5, null].map(str)).toEqual([' a ', null, null, null]);
  // The fallback of true serves null and undefined alone. 'TRUE' and 'yes' are present but match
  // none of the accepted values, so they give false in spite of it.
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

test('a reply is read by the names of its record alone', () => {
  const order = record<{ no: string; customer: { name: string } | null; items: { qty: number }[] }>({
    no: 'SO-1',
    customer: { name: 'Ana' },
    items: [{ qty: 2 }, null],
  });
  // The null among the items becomes an empty record, so reading its `qty` gives undefined and the
  // list keeps its length.
  expect([order.no, record(order.customer).name, rows(order.items).map(({ qty }) => qty)]).toEqual([
    'SO-1',
    'Ana',
    [2, undefined],
  ]);
  // @ts-expect-error: the types refuse a misspelt name,
  expect(order.number).toBeUndefined();
  // @ts-expect-error: one inside another record,
  expect(record(order.customer).nme).toBeUndefined();
  // @ts-expect-error: and any name where nobody said which record it is.
  expect(record({ no: 'SO-1' }).no).toBe('SO-1');
});

test('pages come from an envelope or a bare list', () => {
  expect(pageOf([1, 2, 3], same)).toEqual({ rows: [1, 2, 3], page: 1, lastPage: 1, total: 3 });
  expect(pageOf({ data: ['a'], current_page: '2', last_page: 4, total: 31 }, same)).toEqual({
    rows: ['a'],
    page: 2,
    lastPage: 4,
    total: 31,
  });
  // Without a list, `raw` is empty, so the total falls back to 0, while a page number read as 0
  // becomes 1.
  expect(pageOf(null, same)).toEqual({ rows: [], page: 1, lastPage: 1, total: 0 });
});

// The second reply has no `meta`, so its total is the number of rows, 2. In the third, a null
// `meta` is spread as an empty record.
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
