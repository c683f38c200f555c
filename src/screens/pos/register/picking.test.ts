import { expect, test } from 'vitest';

import { productList } from '@/client/register/catalogueList';
import { isOut } from '@/rules/isOut';
import { catalogProduct } from '@/testing/catalogProduct';

import { columnsOf, isNarrowCard, isSmallCatalogue, pickByCode } from './picking';

test.each([
  ['goods on the shelf', { is_trackable: true, total_stock: 0.25 }, false],
  ['an empty shelf', { is_trackable: true, total_stock: 0 }, true],
  ['a service', { is_trackable: false, total_stock: 0 }, false],
  ['a server that does not say', { total_stock: 0 }, true],
])('%s', (_case, stock, out) => {
  expect(isOut(stock)).toBe(out);
});

test.each([
  [300, 1, 2],
  [700, 1, 4],
  [900, 0.85, 3],
  [1024, 1, 4],
  [1280, 1, 5],
  [2000, 1, 5],
  [360, 1.5, 2],
  [360, 2, 1],
  [1440, 2, 3],
])('a window %d wide with letters at %d has %d columns', (width, letterScale, columns) => {
  expect(columnsOf(width, letterScale)).toBe(columns);
});

test('cards are narrow on the smallest phones, and with large letters', () => {
  const windows = [280, 412, 850, 900, 950, 1280];
  expect(windows.filter((width) => isNarrowCard(width, 1))).toEqual([280]);
  expect(isNarrowCard(1280, 1.15)).toBe(true);
});

test('only a small shop on a device of its own lists all products at once', () => {
  const shops = [0, 1, 50, 51].map((products) => isSmallCatalogue(products, true));
  expect(shops).toEqual([false, true, true, false]);
  expect(isSmallCatalogue(10, false)).toBe(false);
});

test('a code that only matches sold-out goods says which product it is', () => {
  const goods = ['old', 'own', 'new'].map((id) => catalogProduct(id, { barcode: id === 'own' ? '2' : '1' }));
  const picked = ['1', '2', '3'].map((code) => pickByCode(productList(goods), code, () => 'Out of stock'));
  expect(picked.map((pick) => pick && [pick.product.id, pick.shortage])).toEqual([
    ['new', 'Out of stock. Other products share this code.'],
    ['own', 'Out of stock'],
    null,
  ]);
  expect(pickByCode(goods, '1', () => null)).toMatchObject({ shortage: null });
});
