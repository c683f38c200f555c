import { afterEach, beforeEach, expect, test } from 'vitest';

import { sinceFirstSql, soldLinesSql } from '@/localapi/stock/soldLines';
import { openShift, sell, tenders } from '@/testing/register';
import { addCustomer, addProduct } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';
import { addStaff } from '@/testing/staff';

let shop: Shop;
beforeEach(async () => {
  shop = await openShop({ at: '2026-03-02T01:00:00.000Z' });
  await addStaff(shop.db, 'Max', 'role_manager', '5555');
  await addProduct(shop.db, 'milk', { onHand: 30, selling_price: 1000 });
  await addProduct(shop.db, 'rice', { onHand: 30, selling_price: 1000 });
});
afterEach(() => shop.close());

async function voidSale(id: string) {
  await shop.api.post(`/pos/transactions/${id}/void-request`, { void_reason: 'Wrong customer' });
  await shop.api.post(`/pos/transactions/${id}/void-authorize-pin`, { pin: '5555' });
}

test('the lines of a sale are stored after those of earlier sales, and are never rewritten', async () => {
  const shift = await openShift(shop);
  const items = ['milk', 'rice'].map((product_id) => ({ product_id, quantity: 1, unit_price: 10 }));
  const sales: string[] = [];
  // The clock is set back before the second sale.
  for (const at of ['2026-03-02T01:00:00.000Z', '2026-02-01T01:00:00.000Z', '2026-03-02T02:00:00.000Z']) {
    shop.at(at);
    sales.push((await sell(shop, shift, { items, payments: tenders({ pm_cash: 20 }) })).id);
  }
  const [first, second, third = ''] = sales;
  await voidSale(third);
  await shop.api.post('/products/merge', { target_id: 'milk', source_ids: ['rice'] });

  const lines = await shop.db.all('SELECT transaction_id AS sale FROM pos_transaction_items ORDER BY rowid');
  expect(lines).toEqual([first, first, second, second, third, third].map((sale) => ({ sale })));
  const soldSince = (since: string) =>
    shop.db.all(`SELECT transaction_id AS sale FROM ${soldLinesSql('transacted_at >= ?1')}`, [since]);
  expect(await soldSince('2026-03-01')).toEqual([{ sale: first }, { sale: first }]);
  expect(await soldSince('2026-01-01')).toHaveLength(4);
  expect(await soldSince('2026-04-01')).toEqual([]);
});

test('the lines of an order are stored after those of earlier orders, whatever their dates', async () => {
  await addCustomer(shop.db, 'ana');
  const order = async (path: string, day: string) => {
    const items = ['milk', 'rice'].map((product_id) => ({ product_id, quantity: 1, unit_price: 10 }));
    const { data } = await shop.api.post(path, { customer_id: 'ana', items, order_date: day });
    return String(data.order?.id ?? data.id);
  };
  const draft = await order('/orders', '2026-03-02');
  const dropped = await order('/orders', '2026-03-02');
  const early = await order('/orders/complete', '2026-02-01');
  await shop.api.put(`/orders/${draft}/status`, { status: 'confirmed' });
  await shop.api.delete(`/orders/${dropped}`);
  const late = await order('/orders/complete', '2026-03-04');

  const linesSince = async (day: string) => {
    const since = sinceFirstSql('order_items', 'order_date >= ?1');
    const lines = await shop.db.all(`SELECT order_id FROM order_items WHERE ${since} ORDER BY rowid`, [day]);
    return lines.map(({ order_id }) => order_id);
  };
  expect(await linesSince('2026-03-01')).toEqual([draft, draft, early, early, late, late]);
  expect(await linesSince('2026-03-03')).toEqual([late, late]);
  expect(await linesSince('2026-04-01')).toEqual([]);
});

test('goods of a voided sale are found among the movements that no sale caused', async () => {
  const items = [{ product_id: 'milk', quantity: 2, unit_price: 10 }];
  const { id } = await sell(shop, await openShift(shop), { items, payments: tenders({ pm_cash: 20 }) });
  await voidSale(id);
  await shop.api.post('/inventory/adjustments', { product_id: 'milk', quantity: -1, reason: 'spilt' });
  const total = async (url: string) => (await shop.api.get<{ total: number }>(url)).data.total;
  expect(await total('/inventory/movements?type=sale_return')).toBe(1);
  expect(await total('/inventory/movements?type=sale')).toBe(1);
  expect(await total('/distribution/records')).toBe(2);
});
