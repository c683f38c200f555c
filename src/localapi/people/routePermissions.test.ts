import { afterAll, beforeAll, expect, test } from 'vitest';

import { Router } from '@/localapi/core/Router';
import { registerAll } from '@/localapi/registerAll';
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
])('%s %s refuses a locked device and a cashier', async (method, url) => {
  shop.as(null);
  const unauthenticated = { status: 401, data: { message: 'Unauthenticated.' } };
  await expect(shop.api.request({ method, url })).rejects.toMatchObject({ response: unauthenticated });
  shop.as(cashier);
  const unauthorized = { status: 403, data: { message: 'This action is unauthorized.' } };
  await expect(shop.api.request({ method, url })).rejects.toMatchObject({ response: unauthorized });
});

/** Routes that reveal and change nothing that needs a permission. */
const OPEN = [
  'get /auth/me',
  'post /auth/logout',
  'put /auth/profile/name',
  'put /auth/profile/password',
  'get /orders/:id/applicable-credits',
  'get /approvals',
  'get /approvals/counts',
  'get /payment-methods',
  'get /admin/branches',
  'get /search',
];

test('all other routes refuse a user without permissions', async () => {
  const routes: string[] = [];
  class Listed extends Router {
    override route(method: string, path: string, handler: Parameters<Router['route']>[2]): this {
      routes.push(`${method} ${path}`);
      return super.route(method, path, handler);
    }
  }
  registerAll(new Listed());
  shop.as(await addStaff(shop.db, 'Nobody', []));
  const answered: string[] = [];
  for (const route of routes) {
    const [method, url] = route.replaceAll(/:\w+/g, 'x').split(' ');
    const { status } = await shop.api.request({ method, url, data: {}, validateStatus: () => true });
    if (status !== 403) answered.push(route);
  }
  expect(routes.length).toBeGreaterThan(100);
  expect(answered.sort()).toEqual([...OPEN].sort());
});
