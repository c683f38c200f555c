import { afterEach, beforeEach, expect, test, vi } from 'vitest';

import { api } from '@/client/http/api';
import { userDisplayName } from '@/client/session/access';
import { setLocalLockHandler, useTerminalAuth } from '@/client/session/useTerminalAuth';
import { setActiveMode } from '@/rules/activeMode';
import { guest } from '@/testing/guest';
import { openShop, type Shop } from '@/testing/shop';

import { createUser, fetchUsers, mapUser, NEW_USER, saveUser, setPosPin, toggleUser, userDraft } from './users';

let shop: Shop;
beforeEach(async () => {
  shop = await openShop();
  useTerminalAuth.setState({ user: guest({ id: (await findUser('Owner')).id, first_name: 'Owner' }) });
});
afterEach(async () => {
  setActiveMode(null);
  setLocalLockHandler(null);
  useTerminalAuth.setState({ user: null });
  await shop.close();
});

const findUser = async (name: string) => {
  const user = (await fetchUsers(name, 1)).rows[0];
  if (!user) throw new Error(`Nobody is called ${name}`);
  return user;
};

test('a user is created with a password, changed, given a PIN and deactivated', async () => {
  await createUser({ ...NEW_USER, name: ' Ana Reyes ', secret: 'mangga', roleId: 'role_cashier' });
  expect(await fetchUsers('', 1)).toMatchObject({ total: 2, lastPage: 1 });
  const ana = await findUser('ana');
  expect(ana).toEqual({
    id: ana.id,
    name: 'Ana Reyes',
    email: '',
    isActive: true,
    hasPosPin: false,
    lastLoginAt: null,
    role: { id: 'role_cashier', name: 'Cashier' },
    branches: [{ id: 'main', name: 'Corner Store' }],
  });
  await saveUser({ ...userDraft(ana), name: 'Ana Cruz', roleId: 'role_manager' });
  await setPosPin({ userId: ana.id, currentPin: '', pin: '2222', pinConfirmation: '2222' });
  await toggleUser({ id: ana.id, active: false });
  expect(await findUser('ana')).toMatchObject({
    name: 'Ana Cruz',
    hasPosPin: true,
    isActive: false,
    role: { id: 'role_manager' },
  });
  // None of it concerns the owner, who is signed in.
  expect(userDisplayName(useTerminalAuth.getState().user)).toBe('Owner');
});

test('changing one’s own name changes the next receipt', async () => {
  await saveUser({ ...userDraft(await findUser('Owner')), name: 'Maria de la Cruz' });
  expect(userDisplayName(useTerminalAuth.getState().user)).toBe('Maria de la Cruz');
});

test('if a server doesn’t return the saved name, it stays as it was typed', async () => {
  const owner = userDraft(await findUser('Owner'));
  const put = vi.spyOn(api, 'put').mockResolvedValue({ data: { message: 'Saved.' } });
  await saveUser({ ...owner, name: 'Maria Santos' });
  put.mockRestore();
  expect(userDisplayName(useTerminalAuth.getState().user)).toBe('Maria Santos');
});

test('an owner who steps down has to unlock the device again', async () => {
  setActiveMode('offline');
  const lock = vi.fn<() => void>();
  setLocalLockHandler(lock);
  const { id } = await findUser('Owner');
  const role = { slug: 'role_owner', permissions: [] };
  useTerminalAuth.setState({ user: guest({ id, role }) });
  const ben = { name: 'Ben', method: 'pin', secret: '3333', confirmation: '3333', roleId: 'role_owner' } as const;
  await createUser(ben);
  await saveUser({ ...userDraft(await findUser('Ben')), roleId: 'role_manager' });
  await saveUser({ ...userDraft(await findUser('Ben')), roleId: 'role_owner' });
  await saveUser({ ...userDraft(await findUser('Owner')), name: 'Maria' });
  expect(lock).not.toHaveBeenCalled();
  await saveUser({ ...userDraft(await findUser('Maria')), roleId: 'role_manager' });
  expect(lock).toHaveBeenCalledOnce();
});

test('one’s own PIN is changed with the present one', async () => {
  const { id: userId } = await findUser('Owner');
  const next = { userId, pin: '9876', pinConfirmation: '9876' };
  await expect(setPosPin({ ...next, currentPin: '0000' })).rejects.toMatchObject({
    response: { data: { errors: { current_pin: ['The current PIN is incorrect.'] } } },
  });
  await setPosPin({ ...next, currentPin: '1234' });
  await setPosPin({ ...next, currentPin: '9876' });
});

test.each([
  [{ first_name: 'Ana', last_name: '', email: 'ana@shop.example', status: 'active' }, 'Ana', true],
  [
    { first_name: '', last_name: '', email: 'ana@shop.example', status: 'inactive', is_active: true },
    'ana@shop.example',
    false,
  ],
  [{ role: 'role_cashier' }, '', false],
])('%j is called "%s", active: %s', (wire, name, isActive) => {
  expect(mapUser(wire)).toMatchObject({ name, isActive, role: null });
});
