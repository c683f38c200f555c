import { afterAll, beforeAll, expect, test } from 'vitest';

import { openShop, type Shop } from '@/testing/shop';
import { addStaff } from '@/testing/staff';

let shop: Shop;
let cashier: { id: string };

beforeAll(async () => {
  shop = await openShop();
  cashier = await addStaff(shop.db, 'Ana', 'role_cashier');
});
afterAll(() => shop.close());

test.each([
  ['get', '/settings/tenant'],
  ['put', '/settings/tenant'],
  ['post', '/settings/tenant/logo'],
  ['delete', '/settings/tenant/logo'],
  ['get', '/settings/modules'],
  ['post', '/payment-methods'],
  ['put', '/payment-methods/pm_cash'],
  ['delete', '/payment-methods/pm_gcash'],
  ['get', '/bank-accounts'],
  ['post', '/bank-accounts'],
  ['put', '/bank-accounts/b1'],
  ['delete', '/bank-accounts/b1'],
])('%s %s refuses a locked device, and a cashier', async (method, url) => {
  shop.as(null);
  const unauthenticated = { status: 401, data: { message: 'Unauthenticated.' } };
  await expect(shop.api.request({ method, url })).rejects.toMatchObject({ response: unauthenticated });
  shop.as(cashier);
  const unauthorized = { status: 403, data: { message: 'This action is unauthorized.' } };
  await expect(shop.api.request({ method, url })).rejects.toMatchObject({ response: unauthorized });
});
