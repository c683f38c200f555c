import { afterEach, beforeEach, expect, test } from 'vitest';

import { getKv } from '@/devicedb/kv';
import { openShop, type Shop } from '@/testing/shop';
import { addStaff } from '@/testing/staff';

import {
  codeToWriteDown,
  findOwnerToRecover,
  hasRecoveryCode,
  newRecoveryCode,
  resetOwnerSecret,
  saveRecoveryCode,
} from './ownerRecovery';
import { verifyUserLogin } from './secretChecks';
import { listUsers } from './users';

let shop: Shop;
beforeEach(async () => {
  shop = await openShop();
  await addStaff(shop.db, 'Ana', 'role_cashier', '2222');
});
afterEach(() => shop.close());

const findOwner = async () => (await listUsers(shop.db)).find(({ name }) => name === 'Owner');

test('a recovery code resets the owner’s sign-in once', async () => {
  const code = newRecoveryCode();
  expect(code).toMatch(/^[ACDEFGHJKMNPQRTVWXY34679]{12}$/);
  await saveRecoveryCode(shop.db, code);
  expect(await getKv(shop.db, 'owner_recovery')).not.toContain(code);

  const typed = ` ${code.slice(0, 4).toLowerCase()}–${code.slice(4, 8)} - ${code.slice(8)}`;
  const owner = await findOwnerToRecover(shop.db, typed);
  expect(owner).toEqual(await findOwner());
  await expect(resetOwnerSecret(shop.db, owner?.id ?? '', 'pin', '12')).rejects.toThrow('PIN must be 4–6 digits.');
  expect(await hasRecoveryCode(shop.db)).toBe(true);

  await resetOwnerSecret(shop.db, owner?.id ?? '', 'password', 'mangga');
  expect(await verifyUserLogin(shop.db, owner?.id ?? '', 'mangga')).toMatchObject({ name: 'Owner' });
  expect(await hasRecoveryCode(shop.db)).toBe(false);
  await expect(findOwnerToRecover(shop.db, code)).rejects.toThrow('No recovery code is kept on this device.');
});

test('with two owners, the code resets the chosen one, or else the first', async () => {
  const cora = await addStaff(shop.db, 'Cora', 'role_owner', '3333');
  await saveRecoveryCode(shop.db, 'ACDEFGHJKMNP');
  const reset = async (chosenId?: string) => (await findOwnerToRecover(shop.db, 'ACDEFGHJKMNP', chosenId))?.name;
  const { id: ownerId } = (await findOwner()) ?? {};
  const { id: cashierId } = (await listUsers(shop.db)).find(({ name }) => name === 'Ana') ?? {};
  expect(await reset(ownerId)).toBe('Owner');
  expect(await reset(cora.id)).toBe('Cora');
  expect(await reset(cashierId)).toBe('Cora');
  expect(await reset()).toBe('Cora');
});

test.each([
  ['another role', (id: string) => shop.api.put(`/users/${id}`, { role_id: 'role_cashier' })],
  ['no account any more', (id: string) => shop.api.patch(`/users/${id}/deactivate`)],
])('an owner who gets %s has no use of the recovery code', async (_, change) => {
  const cora = await addStaff(shop.db, 'Cora', 'role_owner', '3333');
  await saveRecoveryCode(shop.db, 'ACDEFGHJKMNP');
  await shop.api.put(`/users/${cora.id}`, { name: 'Cora Diaz', role_id: 'role_owner' });
  expect(await hasRecoveryCode(shop.db)).toBe(true);
  await change(cora.id);
  expect(await hasRecoveryCode(shop.db)).toBe(false);
  // The owner who is left gets a new one, which other people’s changes leave alone.
  await saveRecoveryCode(shop.db, 'ACDEFGHJKMNQ');
  await shop.api.put(`/users/${cora.id}`, { name: 'Cora Cruz' });
  expect(await hasRecoveryCode(shop.db)).toBe(true);
});

test('guessing the recovery code locks the recovery and nothing else', async () => {
  await saveRecoveryCode(shop.db, 'ACDEFGHJKMNP');
  for (const guess of ['', 'ACDEFGHJKMN', 'ACDEFGHJKMNQ', 'ACDEFGHJKMNPP', '1234']) {
    expect(await findOwnerToRecover(shop.db, guess)).toBeNull();
  }
  await expect(findOwnerToRecover(shop.db, 'ACDEFGHJKMNP')).rejects.toThrow('Too many attempts, try again in 30s.');
  expect(await verifyUserLogin(shop.db, (await findOwner())?.id ?? '', '1234')).toMatchObject({ name: 'Owner' });
});

test('the code that somebody is writing down stays the same until it counts, and is nobody else’s', async () => {
  const code = await codeToWriteDown('maria');
  expect(await codeToWriteDown('maria')).toBe(code);
  await saveRecoveryCode(shop.db, code);
  const next = await codeToWriteDown('maria');
  expect(next).not.toBe(code);
  expect(await codeToWriteDown('ana')).not.toBe(next);
});
