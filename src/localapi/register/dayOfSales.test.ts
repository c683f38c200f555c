import { afterEach, beforeEach, expect, test } from 'vitest';

import { closeShift, openShift, sell, tenders } from '@/testing/register';
import { addProduct } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';
import { addStaff } from '@/testing/staff';

let shop: Shop;
beforeEach(async () => {
  shop = await openShop();
  await addProduct(shop.db, 'soap', { onHand: 100, selling_price: 12_000 });
  await addProduct(shop.db, 'candy', { onHand: 100, selling_price: 1999 });
});
afterEach(() => shop.close());

interface Sale {
  id: string;
  status: string;
  total_amount: number;
}

interface Dashboard {
  revenue_chart: { data: { period: string; total: number }[] };
}

/** In centavos, because sums of pesos aren't exact. */
function sum(amounts: number[]): number {
  return amounts.reduce((total, amount) => total + Math.round(amount * 100), 0);
}

test('drawer, summary, transaction list and dashboard agree when a day ends between two sales', async () => {
  const soap = { product_id: 'soap', quantity: 1, unit_price: 120 };
  const monday = await openShift(shop, 1000);
  await sell(shop, monday, { items: [soap], payments: tenders({ pm_cash: 150 }) });
  await sell(shop, monday, { items: [soap], payments: tenders({ pm_gcash: 100, pm_cash: 50 }) });
  await sell(shop, monday, {
    items: [{ product_id: 'candy', quantity: 3, unit_price: 19.99 }],
    payments: tenders({ pm_gcash: 59.97 }),
  });
  const mistake = await sell(shop, monday, { items: [soap], payments: tenders({ pm_cash: 120 }) });
  shop.as(await addStaff(shop.db, 'Cora', 'role_cashier'));
  await shop.api.post(`/pos/transactions/${mistake.id}/void-request`, { void_reason: 'Wrong customer' });
  shop.as('owner');
  await shop.api.patch(`/pos/transactions/${mistake.id}/void-approve`);

  shop.at('2026-03-02T23:59:59+08:00');
  // The float, 120 of the first sale, and of the second the 20 that stayed after 30 change.
  const closed = await closeShift(shop, monday, 1140);
  expect(closed).toMatchObject({
    data: { expected_cash: 1140, cash_variance: 0, transactions_count: 4 },
    summary: { transaction_count: 3, void_count: 1, void_amount: 120, gross_sales: 299.97 },
  });

  const tuesday = await openShift(shop, 1000);
  shop.at('2026-03-03T00:00:01+08:00');
  await sell(shop, tuesday, { items: [soap], payments: tenders({ pm_cash: 120 }) });

  const day = { from: '2026-03-02', to: '2026-03-02' };
  const { data: list } = await shop.api.get<{ data: Sale[] }>('/pos/transactions', { params: day });
  const { data: dashboard } = await shop.api.get<Dashboard>('/dashboard');
  const [first, second] = dashboard.revenue_chart.data.slice(-2);
  const completed = list.data.filter(({ status }) => status === 'completed');
  expect({
    list: sum(completed.map((sale) => sale.total_amount)),
    methods: sum(closed.summary.sales_by_method.map(({ amount }) => amount)),
    dashboard: sum([first?.total ?? 0]),
  }).toEqual({ list: 29_997, methods: 29_997, dashboard: 29_997 });
  expect(list.data).toHaveLength(4);
  expect(second).toMatchObject({ period: '2026-03-03', total: 120 });
});
