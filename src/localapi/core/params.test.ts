import { expect, test } from 'vitest';

import { dayWindow, likePattern, metaPage, pageParams, paginate, slicePage } from './params';

test.each([
  [{}, 1, 25],
  [{ page: '2', per_page: '10' }, 2, 10],
  [{ page: 'x', per_page: '0' }, 1, 25],
  [{ page: '-3', per_page: '-5' }, 1, 1],
  [{ page: ['3', '4'], per_page: '1000' }, 3, 500],
  [{ page: '2.7', per_page: '12abc' }, 2, 12],
  [{ page: '99999999999999999999' }, 1e12, 25],
])('the query %j asks for page %i of %i rows', (query, page, perPage) => {
  expect(pageParams(query)).toEqual({ page, perPage });
});

test('envelopes count rows and pages', () => {
  expect(paginate([], 0, 1, 25)).toMatchObject({ last_page: 1, from: null, to: null });
  expect(paginate(['a', 'b'], 27, 2, 25)).toMatchObject({ last_page: 2, from: 26, to: 27, total: 27 });
  expect(metaPage([], 26, 9, 25)).toEqual({
    data: [],
    meta: { current_page: 9, last_page: 2, per_page: 25, total: 26 },
  });
  expect(slicePage([1, 2, 3, 4, 5], { page: '2', per_page: '2' })).toMatchObject({ data: [3, 4], from: 3, total: 5 });
});

test.each([
  ['2024-05-01', '2024-05-01', { from: '2024-04-30T16:00:00.000Z', to: '2024-05-01T16:00:00.000Z' }],
  [['2024-05-01T23:00:00Z', 'x'], undefined, { from: '2024-04-30T16:00:00.000Z' }],
  ['05/01/2024', '2024-02-30', {}],
  ['2024-13-01', 20240501, {}],
])('the days %j to %j', (from, to, window) => {
  expect(dayWindow(from, to)).toEqual(window);
});

test.each([
  ['50%_off!', '%50!%!_off!!%'],
  ['peña', '%pe_a%'],
  ['₱20 中', '%₱20 中%'],
])('the search %j looks for %j', (text, pattern) => {
  expect(likePattern(text)).toBe(pattern);
});
