import { afterAll, beforeAll, expect, test } from 'vitest';

import { openShop, type Shop } from '@/testing/shop';

let shop: Shop;

beforeAll(async () => {
  shop = await openShop({ at: '2026-03-02T02:00:00Z' });
  const now = new Date().toISOString();
  await shop.db.exec(`
    INSERT INTO customers (id, name, created_at, updated_at) VALUES ('ana', 'Ana', '${now}', '${now}');
    INSERT INTO products (id, name, created_at, updated_at) VALUES ('soap', 'Soap', '${now}', '${now}');
    INSERT INTO inventory (product_id, updated_at) VALUES ('soap', '${now}');
  `);
});

afterAll(() => shop.close());

const delivery = { received_date: '2026-03-02', items: [{ product_id: 'soap', quantity: 2, unit_cost: 10 }] };

test.each([
  ['/customers', { first_name: 'Ben', last_name: 'Cruz' }, 'customers'],
  ['/customers/ana/credit/adjust', { amount: 150, description: 'Old debt' }, 'customer_ar_ledger'],
  ['/loyalty/customers/ana/adjust', { points: 100, reason: 'Raffle' }, 'loyalty_transactions'],
  ['/products', { name: 'Rice', selling_price: 50 }, 'products'],
  ['/products/categories', { name: 'Grains' }, 'categories'],
  ['/price-levels', { name: 'Dealer' }, 'price_levels'],
  ['/units', { name: 'Tray' }, 'units'],
  ['/discount-types', { name: 'Suki', code: 'suki', value: 5 }, 'discount_types'],
  ['/payment-methods', { name: 'Maya', type: 'ewallet' }, 'payment_methods'],
  ['/bank-accounts', { bank_name: 'Island Savings', account_name: 'Corner Store' }, 'bank_accounts'],
  ['/inventory/suppliers', { name: 'Mercury' }, 'suppliers'],
  ['/inventory/goods-receipts', delivery, 'goods_receipts'],
  ['/admin/roles', { name: 'Clerk' }, 'roles'],
])('what POST %s adds exists once under its key', async (path, body, table) => {
  const count = async () => (await shop.db.all(`SELECT 1 FROM ${table}`)).length;
  const before = await count();
  const send = async (key: string) => (await shop.api.post(path, body, { headers: { 'Idempotency-Key': key } })).data;
  expect(await send(path)).toEqual(await send(path));
  expect(await count()).toBe(before + 1);
});
