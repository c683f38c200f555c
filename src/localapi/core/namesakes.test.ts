import { afterAll, beforeAll, expect, test } from 'vitest';

import { openShop, type Shop } from '@/testing/shop';

let shop: Shop;
beforeAll(async () => {
  shop = await openShop();
});
afterAll(() => shop.close());

async function status(request: Promise<{ status: number }>): Promise<number> {
  return request.then((reply) => reply.status).catch((error) => error.response.status);
}

test.each([
  ['/products', 'products', { selling_price: 1 }],
  ['/products/categories', 'categories'],
  ['/units', 'units', {}, 'patch'],
  ['/price-levels', 'price_levels'],
  ['/inventory/suppliers', 'suppliers'],
  ['/payment-methods', 'payment_methods'],
  ['/expense-categories', 'expense_categories'],
  ['/customers', 'customers', { type: 'company' }],
  ['/admin/roles', 'roles'],
] as const)('%s: a name is taken whatever its case, and whoever has it already keeps it', async (...kind) => {
  const [path, table, fields = {}, method = 'put'] = kind;
  const named = (name: string) => ({ ...fields, name, company_name: name });
  const create = (name: string) => status(shop.api.post(path, named(name)));
  expect([await create('Caña'), await create('CAÑA'), await create('Niño')]).toEqual([201, 422, 201]);

  // As older versions let it happen.
  await shop.db.run(`UPDATE ${table} SET name = 'CAÑA' WHERE name = 'Niño'`);
  const ids = new Map(
    (await shop.db.all<{ id: string; name: string }>(`SELECT id, name FROM ${table}`)).map(({ id, name }) => [
      name,
      id,
    ]),
  );
  const save = (stored: string, name: string) =>
    status(shop.api[method](`${path}/${ids.get(stored)}`, { ...named(name), is_active: false }));
  expect([await save('Caña', 'Caña'), await save('CAÑA', 'CAÑA')]).toEqual([200, 200]);
  expect([await save('Caña', 'CAÑA'), await save('CAÑA', 'caña'), await create('caña')]).toEqual([422, 422, 422]);
  expect([await save('Caña', 'Cane'), await save('CAÑA', 'caña')]).toEqual([200, 200]);
});
