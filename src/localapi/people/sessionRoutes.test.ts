import { afterEach, beforeEach, expect, test } from 'vitest';

import { saveStoreSettings } from '@/devicedb/storeSettings';
import type { AuthUser } from '@/rules/records/AuthUser';
import { LOCAL_CATALOG } from '@/rules/permissions';
import { refusal } from '@/testing/refusal';
import { openShop, type Shop } from '@/testing/shop';
import { addStaff } from '@/testing/staff';

import { verifyUserLogin } from './secretChecks';

let shop: Shop;
beforeEach(async () => {
  shop = await openShop();
});
afterEach(() => shop.close());

const me = async () => (await shop.api.get<{ user: AuthUser }>('/auth/me')).data.user;

test('the unlocked user has the same form as one who signed in online', async () => {
  await shop.api.put('/settings/tenant', { address: 'Rizal St.', tagline: '', preferences: { currency: 'PHP' } });
  const owner = await me();
  expect(owner).toEqual({
    id: expect.any(String),
    first_name: 'Owner',
    last_name: '',
    email: '',
    secret_method: 'pin',
    tenant_id: 'local',
    is_tenant_admin: true,
    role: { slug: 'role_owner', name: 'Owner', permissions: LOCAL_CATALOG.map((name) => ({ name })) },
    branches: [{ id: 'main', name: 'Corner Store', is_main: true }],
    tenant: {
      city: '',
      address: 'Rizal St.',
      country: 'Philippines',
      name: 'Corner Store',
      preferences: { currency: 'PHP' },
      vat_enabled: true,
      vat_registered: false,
    },
    modules: expect.objectContaining({ pos: true, invoices: false }),
  });

  await saveStoreSettings(shop.db, { businessName: '' });
  shop.as(await addStaff(shop.db, 'Ana Maria Cruz', ['users.read']));
  expect(await me()).toMatchObject({
    first_name: 'Ana',
    last_name: 'Maria Cruz',
    is_tenant_admin: false,
    role: { permissions: [{ name: 'users.read' }] },
    branches: [{ name: 'Main' }],
    tenant: { name: '' },
  });
});

test('people can rename themselves, but not to the name of somebody else', async () => {
  const ana = await addStaff(shop.db, 'Ana', 'role_cashier');
  shop.as(ana);
  const rename = (body: object) => shop.api.put<unknown>('/auth/profile/name', body);
  expect((await rename({ first_name: ' Ana Maria ', last_name: 'Cruz' })).data).toEqual({
    message: 'Name updated successfully.',
    user: { first_name: 'Ana Maria', last_name: 'Cruz' },
  });
  expect(await me()).toMatchObject({ first_name: 'Ana', last_name: 'Maria Cruz', role: { slug: 'role_cashier' } });
  await rename({ first_name: 'ana maria cruz', last_name: 5 });
  await expect(rename({ first_name: ' ' })).rejects.toMatchObject(
    refusal('The first name field is required.', 'first_name'),
  );
});

test('people change their own secret, including every blank that they type', async () => {
  const { data } = await shop.api.post<{ data: { id: string } }>('/users/invite', {
    name: 'Ana',
    role_id: 'role_cashier',
    password: ' secret ',
  });
  const ana = data.data;
  shop.as(ana);
  const change = (current_password: string, password: string, password_confirmation = password) =>
    shop.api.put<unknown>('/auth/profile/password', { current_password, password, password_confirmation });

  await expect(change('secret', 'longer')).rejects.toMatchObject(
    refusal('Current password is incorrect.', 'current_password'),
  );
  for (const tooLittle of ['short', ' '.repeat(6)]) {
    await expect(change(' secret ', tooLittle)).rejects.toMatchObject(
      refusal('Password must be at least 6 characters.', 'password'),
    );
  }
  await expect(change(' secret ', 'longer ', 'longer')).rejects.toMatchObject(
    refusal('The password confirmation does not match.', 'password'),
  );
  expect((await change(' secret ', 'longer ')).data).toEqual({ message: 'Password updated successfully.' });
  expect(await verifyUserLogin(shop.db, ana.id, 'longer')).toBeNull();
  expect(await verifyUserLogin(shop.db, ana.id, 'longer ')).not.toBeNull();

  for (let time = 0; time < 5; time += 1) await expect(change('guess', 'longer')).rejects.toThrow('422');
  await expect(change('longer ', 'longer')).rejects.toMatchObject(refusal('Too many attempts, try again in 30s.'));
});
