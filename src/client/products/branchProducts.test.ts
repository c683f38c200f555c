import { afterEach, expect, test } from 'vitest';

import { catalogApi } from '@/client/register/catalogApi';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { openServerShop } from '@/testing/serverShop';

import {
  branchProductDraft,
  bulkAssignBranchProducts,
  fetchBranchProducts,
  mapBranchProduct,
  removeBranchProduct,
  updateBranchProduct,
} from './branchProducts';

afterEach(() => useTerminalAuth.setState({ branchId: null }));

async function readPrices() {
  const { data } = await catalogApi.getCatalogSyncPage('', 1);
  return Object.fromEntries(data.map(({ name, price }) => [name, price]));
}

test('a branch sells what it has chosen, at prices of its own', async () => {
  const shop = await openServerShop();
  const add = async (name: string, selling_price: number) =>
    (await shop.api.post<{ id: string }>('/products', { name, selling_price, type: 'service' })).data.id;
  const [haircut, shave, tint] = [await add('Haircut', 100), await add('Shave', 50), await add('Tint', 300)];
  const { data: branch } = await shop.api.post<{ data: { id: string } }>('/admin/branches', { name: 'Davao' });
  useTerminalAuth.setState({ branchId: branch.data.id });

  expect(await bulkAssignBranchProducts([haircut, shave, tint])).toBe(3);
  expect(await bulkAssignBranchProducts([haircut])).toBe(0);
  await updateBranchProduct({ id: haircut, name: 'Haircut', price: '1,120.50', isActive: true, notes: ' Rent ' });
  await updateBranchProduct({ id: shave, name: 'Shave', price: '', isActive: false, notes: '' });
  await removeBranchProduct(tint);
  const { rows } = await fetchBranchProducts({ page: 1, search: '', categoryId: '', active: '1' });
  expect(rows.map((row) => branchProductDraft(row))).toEqual([
    { id: haircut, name: 'Haircut', price: '1120.5', isActive: true, notes: 'Rent' },
  ]);
  expect(await readPrices()).toEqual({ Haircut: 1120.5 });

  useTerminalAuth.setState({ branchId: 'main' });
  expect(await readPrices()).toEqual({ Haircut: 100, Shave: 50, Tint: 300 });
  shop.close();
});

test.each([
  [{ selling_price: null }, 40],
  [{ selling_price: '45.50' }, 45.5],
  [{ selling_price: 45.5, effective_price: 44 }, 44],
])('with %j a product of 40 costs %d', (wire, effectivePrice) => {
  expect(mapBranchProduct({ ...wire, product: { id: 7, selling_price: 40 } })).toMatchObject({
    id: '7',
    effectivePrice,
  });
});
