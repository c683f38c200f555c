import { afterEach, beforeEach, expect, test } from 'vitest';

import { getSessionUser } from '@/localapi/people/users';
import { addProduct } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';

import { seedDemoBusiness } from './seedDemoBusiness';

let shop: Shop;
beforeEach(async () => {
  shop = await openShop();
});
afterEach(() => shop.close());

async function seed() {
  const [owner] = await shop.db.all<{ id: string }>('SELECT id FROM users');
  const user = await getSessionUser(shop.db, owner?.id ?? '');
  if (user) await seedDemoBusiness(shop.db, user);
}

async function get(path: string) {
  return (await shop.api.get(path)).data;
}

test('a new shop has figures to explore, and all pages agree on them', async () => {
  // What an attempt that failed early has left behind.
  await shop.api.post('/products/categories', { name: 'Beverages' });
  await seed();
  await seed();

  const stock = await shop.db.all(
    'SELECT sku, qty_on_hand AS left FROM products JOIN inventory ON product_id = id ORDER BY sku',
  );
  expect(Object.fromEntries(stock.map(({ sku, left }) => [sku, left]))).toEqual({
    COF3IN1: 164,
    NDL55: 106,
    RICE1: 52,
    SARD155: 60,
    SFT15: 45,
    SHAM12: 2,
    SOAP90: 54,
    WTR500: 115,
  });

  const { summary, outstanding_ar: owed } = await get('/dashboard');
  expect(summary).toMatchObject({
    revenue: { current: 1677 },
    expenses: 2320,
    outstanding_ar: 2502,
    pos: { total: 1477, total_txns: 6 },
    receivables_overdue: { count: 0 },
    inventory_alerts: { low_stock: 1, out_of_stock: 0 },
  });
  expect(owed.top_unpaid).toMatchObject([{ outstanding: 2322 }, { outstanding: 180 }]);

  const shifts = await get('/pos/sessions');
  expect(shifts.data).toMatchObject([{ status: 'closed', closing_cash: 1985, expected_cash: 1985 }]);

  const { summary: sales } = await get('/reports/sales');
  expect(sales).toMatchObject({ collected: 1677, outstanding: 2502, total_pos: 6, total_invoices: 2 });
  const { methods } = await get('/reports/sales/payment-methods');
  expect(methods).toMatchObject([
    { payment_method_name: 'Cash', total_amount: 1185 },
    { payment_method_name: 'GCash', total_amount: 492 },
  ]);
  expect(await get('/reports/expenses/summary')).toMatchObject({ total_amount: 2320, approved_count: 3 });
});

test('a shop with products of its own is left alone', async () => {
  await addProduct(shop.db, 'mine', { is_active: 0 });
  await seed();
  expect(await shop.db.all('SELECT id FROM products')).toEqual([{ id: 'mine' }]);
});
