/*
 * Sends searches to the routes of one shop to check that a customer is found by a loosely typed
 * name or a differently written phone number. The shop is filled once with an order, a sale and a
 * payment of the same customer. The tests only read, so they can share it.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';

import { addOrder, addPayment, addSale } from '@/testing/documents';
import { addCustomer } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';

const NOON = '2026-03-02T04:00:00.000Z';

let shop: Shop;
beforeAll(async () => {
  shop = await openShop();
  await addCustomer(shop.db, 'school', {
    name: 'Sto. Niño High School',
    phone: '(02) 8123-4567',
    current_balance: 100,
  });
  const school = { customer_id: 'school' };
  await addOrder(shop.db, 'SO-1', NOON, 100, school);
  await addSale(shop.db, 'SI-1', NOON, 100, school);
  await addPayment(shop.db, 'PAY-1', NOON, 100, school);
});
afterAll(() => shop.close());

// The sales report lists both the order and the sale, hence 2.
test.each([
  ['/orders', 1],
  ['/payments/collections', 1],
  ['/reports/sales/transactions', 2],
  ['/reports/customers/balances', 1],
])('%s finds a customer whose name is typed in a hurry', async (url, count) => {
  const { data } = await shop.api.get<{ data: unknown[] }>(url, { params: { search: 'sto nino' } });
  expect(data.data).toHaveLength(count);
});

async function foundInHeader(q: string): Promise<string[]> {
  const { data } = await shop.api.get<{ groups: { type: string; count: number }[] }>('/search', { params: { q } });
  return data.groups.flatMap(({ type, count }) => (count > 0 ? type : []));
}

test('the search in the header finds whatever belongs to such a customer, and who is calling', async () => {
  expect(await foundInHeader('sto nino')).toEqual(['orders', 'pos', 'customers']);
  // `contactKey` turns this into 281234567, which is part of 0281234567, the stored number without
  // its signs.
  expect(await foundInHeader('+63 2 8123 4567')).toEqual(['customers']);
});
