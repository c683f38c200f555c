import { afterEach, beforeEach, expect, test } from 'vitest';

import { openShop, type Shop } from '@/testing/shop';

import { seedReferenceData } from './seedReferenceData';

const CATEGORIES = ['Rent', 'Utilities', 'Salaries', 'Supplies', 'Transportation', 'Miscellaneous'];

let shop: Shop;
beforeEach(async () => {
  shop = await openShop();
});
afterEach(() => shop.close());

test('a new device has the discounts that the law asks for and the usual expense categories', async () => {
  expect(await shop.db.all('SELECT * FROM discount_types ORDER BY rowid')).toMatchObject([
    { name: 'Senior Citizen', code: 'SC', ...LAWFUL, sort_order: 1 },
    { name: 'PWD', code: 'PWD', ...LAWFUL, sort_order: 2 },
  ]);
  expect(await categories()).toEqual(CATEGORIES);
});

test('a later start fills only a table without any row', async () => {
  await shop.db.run("DELETE FROM expense_categories WHERE name <> 'Rent'");
  await shop.db.run('UPDATE expense_categories SET is_active = 0');
  await shop.db.run('DELETE FROM discount_types');
  await seedReferenceData(shop.db);
  expect(await categories()).toEqual(['Rent']);
  expect(await shop.db.all('SELECT id FROM discount_types')).toHaveLength(2);

  await shop.db.run('DELETE FROM expense_categories');
  await seedReferenceData(shop.db);
  expect(await categories()).toEqual(CATEGORIES);
});

const LAWFUL = {
  type: 'percentage',
  value: 20,
  requires_id: 1,
  requires_vat_exemption: 1,
  applies_to: 'transaction',
  is_active: 1,
  is_system: 0,
  updated_at: null,
};

async function categories() {
  const rows = await shop.db.all<{ name: string }>('SELECT name FROM expense_categories ORDER BY rowid');
  return rows.map(({ name }) => name);
}
