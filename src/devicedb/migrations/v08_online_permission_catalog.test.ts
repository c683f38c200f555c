import { afterEach, beforeEach, expect, test } from 'vitest';

import { openShop, type Shop } from '@/testing/shop';

import { v08 } from './v08_online_permission_catalog';

let shop: Shop;
beforeEach(async () => {
  shop = await openShop();
});
afterEach(() => shop.close());

test.each([
  [
    ['inventory.adjust', 'shift.manage'],
    [
      'inventory.adjust',
      'inventory.dispose',
      'inventory.read',
      'pos.session.close',
      'pos.session.open',
      'pos.session.read',
    ],
  ],
  [['credit.override'], ['approvals.act']],
  [
    ['reports.read', 'made.up'],
    ['dashboard.view', 'made.up', 'reports.read'],
  ],
])('a role of the shop that held %j goes on with %j', async (before, after) => {
  await shop.db.run("INSERT INTO roles (id, name, created_at) VALUES ('clerk', 'Clerk', '2026-01-02')");
  await hold('clerk', before);
  await shop.db.exec(v08.sql);
  expect(await held('clerk')).toEqual(after);
});

test('manager and cashier start afresh, the owner keeps everything', async () => {
  await hold('role_manager', ['users.manage', 'pos.sell']);
  await shop.db.run("DELETE FROM role_permissions WHERE permission = 'customers.read'");
  await shop.db.exec(v08.sql);

  const manager = await held('role_manager');
  expect(manager).toHaveLength(70);
  expect(manager).toContain('customers.read');
  expect(manager.filter((name) => /^(users|roles)\./.test(name))).toEqual([]);
  expect(await held('role_cashier')).toHaveLength(14);
  expect(await held('role_owner')).toEqual(['*']);
});

async function hold(role: string, permissions: string[]) {
  for (const permission of permissions) {
    await shop.db.run('INSERT INTO role_permissions (role_id, permission) VALUES (?, ?)', [role, permission]);
  }
}

async function held(role: string): Promise<string[]> {
  const rows = await shop.db.all<{ permission: string }>(
    'SELECT permission FROM role_permissions WHERE role_id = ? ORDER BY permission',
    [role],
  );
  return rows.map(({ permission }) => permission);
}
