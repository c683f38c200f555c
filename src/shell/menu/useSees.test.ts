import { expect, test } from 'vitest';

import { insertRow } from '@/devicedb/rows';
import { setActiveMode } from '@/rules/activeMode';
import { LOCAL_CATALOG } from '@/rules/permissions';
import type { AuthUser } from '@/rules/records/AuthUser';
import { openShop } from '@/testing/shop';
import { addStaff } from '@/testing/staff';

import { maySee, type Place } from './useSees';

/** What each place asks the backend for first. */
const REQUESTS: readonly (readonly [Place, string])[] = [
  ['sale', '/pos/transactions/x'],
  ['expense', '/expenses/x'],
  ['receipt', '/inventory/goods-receipts/x'],
  ['document', '/orders/x'],
  ['orders', '/orders/x'],
  ['customers', '/customers/x'],
  ['products', '/products/x'],
  ['payments', '/payments/x/collection'],
  ['stock', '/inventory'],
  ['suppliers', '/inventory/suppliers'],
  ['pricelevels', '/price-levels'],
];

test('each permission alone offers what the backend answers, and nothing else', async () => {
  const shop = await openShop();
  setActiveMode('offline');
  shop.as(await addStaff(shop.db, 'Ana', []));
  for (const permission of LOCAL_CATALOG) {
    await shop.db.run('DELETE FROM role_permissions WHERE role_id = ?', ['role_of_Ana']);
    await insertRow(shop.db, 'role_permissions', { role_id: 'role_of_Ana', permission });
    const { data } = await shop.api.get<{ user: AuthUser }>('/auth/me');
    for (const [place, url] of REQUESTS) {
      const { status } = await shop.api.get(url, { validateStatus: () => true });
      expect(maySee(data.user, place), `${permission} shows ${place}`).toBe(status !== 403);
    }
  }
  setActiveMode(null);
  await shop.close();
});
