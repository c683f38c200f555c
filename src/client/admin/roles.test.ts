import { expect, test } from 'vitest';

import { readAuthUser } from '@/client/session/readAuthUser';
import { setActiveMode } from '@/rules/activeMode';
import { LOCAL_CATALOG } from '@/rules/permissions';
import type { AuthUser } from '@/rules/records/AuthUser';
import { guest } from '@/testing/guest';
import { openShop } from '@/testing/shop';
import { addStaff } from '@/testing/staff';

import {
  createRole,
  deleteRole,
  fetchPermissions,
  fetchRoles,
  mapRole,
  mayDeleteRoles,
  roleModuleGate,
  saveRolePermissions,
} from './roles';
import { mapUser } from './users';

test('a role is created without permissions, gets some and is deleted', async () => {
  const shop = await openShop();
  const permissions = await fetchPermissions();
  expect(permissions).toHaveLength(LOCAL_CATALOG.length);
  expect(permissions).toContainEqual({
    id: 'pos.transactions.void.approve',
    module: 'pos',
    action: 'transactions.void.approve',
  });

  const id = await createRole({ name: ' Stock clerk ' }, 'clerk');
  await saveRolePermissions({ id, permissionIds: ['products.read'] });
  const roles = await fetchRoles();
  expect(roles.find((role) => role.id === id)).toEqual({
    id,
    name: 'Stock clerk',
    description: null,
    isSystem: false,
    isOwner: false,
    usersCount: 0,
    permissionIds: ['products.read'],
  });
  expect(roles.find(({ isOwner }) => isOwner)).toMatchObject({ isSystem: true, usersCount: 1 });
  await deleteRole(id);
  expect(await fetchRoles()).toHaveLength(roles.length - 1);
  await shop.close();
});

test.each([
  [['roles.update', 'users.manage'], false],
  [['roles.delete'], false],
  [['roles.delete', 'users.manage'], true],
])('on a device, whoever has %j may delete roles: %s', async (rights, may) => {
  const shop = await openShop();
  setActiveMode('offline');
  const id = await createRole({ name: 'Stock clerk' }, 'clerk');
  shop.as(await addStaff(shop.db, 'Ana', rights));
  expect(mayDeleteRoles((await shop.api.get<{ user: AuthUser }>('/auth/me')).data.user)).toBe(may);
  expect(
    await deleteRole(id).then(
      () => true,
      () => false,
    ),
  ).toBe(may);
  setActiveMode(null);
  await shop.close();
});

test.each([
  [{}, 'pos.transactions.create', false],
  [{}, 'loyalty.adjust', false],
  [{}, 'inventory.read', true],
  [{}, 'users.manage', true],
  [{ pos: true }, 'pos', true],
  [{ invoices: false }, 'invoices.read', false],
  [{ invoices: false }, 'quotations.read', true],
  [{ animal_bite_center: true }, 'clinic_staff.read', true],
])('with the modules %j, roles may be given %s: %s', (modules, permission, offered) => {
  expect(roleModuleGate(guest({ modules }))(permission)).toBe(offered);
});

test.each([true, 1, '1'])('a server may send %j for yes', (yes) => {
  expect(mapRole({ id: 1, is_owner: yes, is_system: yes })).toMatchObject({ isOwner: true, isSystem: true });
  expect(mapUser({ id: 1, has_pos_pin: yes })).toMatchObject({ hasPosPin: true });
  expect(readAuthUser({ id: 1, is_tenant_admin: yes, branches: [{ id: 2, is_main: yes }] })).toMatchObject({
    is_tenant_admin: true,
    branches: [{ is_main: true }],
  });
});
