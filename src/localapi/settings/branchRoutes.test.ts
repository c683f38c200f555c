import { expect, test } from 'vitest';

import { saveStoreSettings } from '@/devicedb/storeSettings';
import { openShop } from '@/testing/shop';

test('the only branch has the name of the store, on every page', async () => {
  const shop = await openShop();
  shop.as(null);
  const branch = { id: 'main', name: 'Corner Store', code: 'MAIN', is_main: true, is_active: true, users_count: 0 };
  const first = { data: [branch], current_page: 1, last_page: 1, per_page: 20, total: 1, from: 1, to: 1 };
  expect((await shop.api.get<unknown>('/admin/branches')).data).toEqual(first);
  await saveStoreSettings(shop.db, { businessName: '' });
  const params = { page: 2, search: 'none' };
  const second = { data: [{ ...branch, name: 'Main' }], total: 1, current_page: 2 };
  expect((await shop.api.get<unknown>('/admin/branches', { params })).data).toMatchObject(second);
  await shop.close();
});
