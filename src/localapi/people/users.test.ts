import { afterEach, beforeEach, expect, test } from 'vitest';

import { openShop, type Shop } from '@/testing/shop';
import { addStaff } from '@/testing/staff';

import { createUser, getSessionUser, hasAnyUser, knownUserId, listUsers, setUserSecret } from './users';

let shop: Shop;
beforeEach(async () => {
  shop = await openShop();
});
afterEach(() => shop.close());

test('the first owner of a device needs nobody’s permission', async () => {
  await shop.db.run('DELETE FROM users');
  expect(await hasAnyUser(shop.db)).toBe(false);
  const owner = {
    name: ' Nena ',
    roleId: 'role_owner',
    method: 'password',
    secret: 'secret',
    actor: 'bootstrap',
  } as const;
  await expect(createUser(shop.db, { ...owner, name: ' ' })).rejects.toThrow('Name is required.');
  const { id } = await createUser(shop.db, owner);
  expect(await hasAnyUser(shop.db)).toBe(true);
  expect(await getSessionUser(shop.db, id)).toEqual({
    id,
    name: 'Nena',
    roleId: 'role_owner',
    roleName: 'Owner',
    isActive: true,
    secretMethod: 'password',
    permissions: ['*'],
  });
});

test('without the permission nobody can change accounts, whichever operation is used', async () => {
  const { id } = await addStaff(shop.db, 'Ana', 'role_manager');
  const ana = await getSessionUser(shop.db, id);
  if (!ana) throw new Error('Ana is missing.');
  const refused = 'You don’t have permission to manage users.';
  const friend = { name: 'Ben', roleId: 'role_owner', method: 'pin', secret: '1111', actor: ana } as const;
  await expect(createUser(shop.db, friend)).rejects.toThrow(refused);
  await expect(setUserSecret(shop.db, id, 'pin', '1111', { actor: ana })).rejects.toThrow(refused);
});

test('someone who has left is still known, but not offered for signing in', async () => {
  const { id } = await addStaff(shop.db, 'Ana', 'role_cashier');
  await shop.api.patch(`/users/${id}/deactivate`);
  expect((await listUsers(shop.db, { activeOnly: true })).map(({ name }) => name)).toEqual(['Owner']);
  expect(await knownUserId(shop.db, id)).toBe(id);
  expect([await knownUserId(shop.db, 'nobody'), await knownUserId(shop.db, 5)]).toEqual([null, null]);
});
