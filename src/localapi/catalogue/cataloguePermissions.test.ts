import { afterAll, beforeAll, expect, test } from 'vitest';

import { insertRow } from '@/devicedb/rows';
import { LOCAL_CATALOG } from '@/rules/permissions';
import { openShop, type Shop } from '@/testing/shop';
import { addStaff } from '@/testing/staff';

let shop: Shop;
let ana: { id: string };

beforeAll(async () => {
  shop = await openShop();
  ana = await addStaff(shop.db, 'Ana', [...LOCAL_CATALOG]);
});
afterAll(() => shop.close());

test.each([
  ['get', '/products', 'products.read'],
  ['post', '/products', 'products.create'],
  ['get', '/products/p1', 'products.read'],
  ['put', '/products/p1', 'products.update'],
  ['delete', '/products/p1', 'products.delete'],
  ['post', '/products/bulk-delete', 'products.delete'],
  ['post', '/products/merge', 'products.delete'],
  ['get', '/products/p1/variants', 'products.read'],
  ['get', '/products/p1/inventory', 'products.read'],
  ['get', '/products/p1/batches', 'products.read'],
  ['patch', '/products/p1/batches/b1', 'inventory.adjust'],
  ['get', '/products/import/template', 'products.read'],
  ['post', '/products/import/preview', 'products.create'],
  ['post', '/products/import', 'products.create'],
  ['get', '/products/categories', 'categories.read'],
  ['get', '/products/categories/c1', 'categories.read'],
  ['post', '/products/categories', 'categories.create'],
  ['put', '/products/categories/c1', 'categories.update'],
  ['delete', '/products/categories/c1', 'categories.delete'],
  ['get', '/units', 'products.read', 'settings.manage'],
  ['post', '/units', 'settings.manage'],
  ['patch', '/units/u1', 'settings.manage'],
  ['delete', '/units/u1', 'settings.manage'],
  ['get', '/price-levels', 'pricing.read'],
  ['post', '/price-levels', 'settings.manage'],
  ['put', '/price-levels/p1', 'settings.manage'],
  ['delete', '/price-levels/p1', 'settings.manage'],
  ['get', '/discount-types', 'settings.manage'],
  ['post', '/discount-types', 'settings.manage'],
  ['patch', '/discount-types/d1', 'settings.manage'],
  ['delete', '/discount-types/d1', 'settings.manage'],
  ['get', '/discount-types/for-module/pos', 'pos.transactions.create', 'orders.create'],
  ['get', '/pos/products/sync', 'pos.transactions.create', 'orders.create'],
  ['get', '/pos/price-snapshot', 'pos.transactions.create'],
  ['get', '/inventory', 'inventory.read'],
  ['get', '/inventory/low-stock', 'inventory.read'],
  ['get', '/inventory/warehouses', 'inventory.read'],
  ['get', '/inventory/movements', 'inventory.read'],
  ['get', '/inventory/expiry', 'inventory.read'],
  ['post', '/inventory/batches/b1/dispose', 'inventory.dispose'],
  ['patch', '/inventory/batches/b1/disposals/d1/approve', 'inventory.approve_disposal'],
  ['patch', '/inventory/batches/b1/disposals/d1/decline', 'inventory.approve_disposal'],
  ['get', '/inventory/batches/for-adjustment', 'inventory.read'],
  ['get', '/inventory/adjustments', 'inventory.read'],
  ['post', '/inventory/adjustments', 'inventory.adjust'],
  ['patch', '/inventory/adjustments/a1/approve', 'inventory.approve_adjustment'],
  ['patch', '/inventory/adjustments/a1/reject', 'inventory.approve_adjustment'],
  ['get', '/inventory/goods-receipts', 'inventory.read'],
  ['get', '/inventory/goods-receipts/r1', 'inventory.read'],
  ['post', '/inventory/goods-receipts', 'inventory.receive'],
  ['put', '/inventory/goods-receipts/r1', 'inventory.receive'],
  ['delete', '/inventory/goods-receipts/r1', 'inventory.receive'],
  ['post', '/inventory/goods-receipts/r1/confirm', 'inventory.receive'],
  ['get', '/inventory/suppliers', 'inventory.read'],
  ['get', '/inventory/suppliers/s1', 'inventory.read'],
  ['post', '/inventory/suppliers', 'inventory.receive'],
  ['put', '/inventory/suppliers/s1', 'inventory.receive'],
  ['delete', '/inventory/suppliers/s1', 'inventory.receive'],
  ['get', '/distribution/records', 'distribution.view'],
  ['get', '/distribution/categories', 'distribution.view'],
  ['get', '/distribution/by-product/p1', 'distribution.view'],
  ['get', '/distribution/by-customer/c1', 'distribution.view'],
  ['get', '/distribution/by-batch/b1', 'distribution.view'],
  ['get', '/distribution/report', 'distribution.export'],
  ['post', '/distribution/recall/b1', 'distribution.recall'],
])('%s %s needs %s', async (method, url, ...permissions) => {
  shop.as(null);
  const unauthenticated = { status: 401, data: { message: 'Unauthenticated.' } };
  await expect(shop.api.request({ method, url })).rejects.toMatchObject({ response: unauthenticated });

  await shop.db.run(
    "DELETE FROM role_permissions WHERE role_id = 'role_of_Ana' AND permission IN (SELECT value FROM json_each(?))",
    [JSON.stringify(permissions)],
  );
  shop.as(ana);
  const unauthorized = { status: 403, data: { message: 'This action is unauthorized.' } };
  await expect(shop.api.request({ method, url })).rejects.toMatchObject({ response: unauthorized });
  for (const permission of permissions) {
    await insertRow(shop.db, 'role_permissions', { role_id: 'role_of_Ana', permission });
  }
});

test('people who take orders, but don’t sell at the register, can read its catalogue and discounts', async () => {
  shop.as(await addStaff(shop.db, 'Ben', ['orders.create']));
  for (const url of ['/pos/products/sync', '/discount-types/for-module/orders']) {
    expect(await shop.api.get<unknown>(url)).toMatchObject({ status: 200 });
  }
});
