import { afterEach, beforeEach, expect, test } from 'vitest';

import { refusal } from '@/testing/refusal';
import { openShop, type Shop } from '@/testing/shop';
import { addStaff } from '@/testing/staff';

import { verifyUserLogin } from './secretChecks';

let shop: Shop;
beforeEach(async () => {
  shop = await openShop();
});
afterEach(() => shop.close());

const names = async (query: string) => {
  const { data } = await shop.api.get<{ data: { data: { name: string }[] } }>(`/users?${query}`);
  return data.data.data.map(({ name }) => name);
};

test('a new user has the chosen secret, and is answered in the server’s form', async () => {
  const invite = { name: ' Juan Dela Cruz ', role_id: 'role_cashier', pin: '0123', password: 'ignored' };
  const { status, data } = await shop.api.post('/users/invite', invite);
  const record = {
    id: expect.any(String),
    first_name: 'Juan',
    last_name: 'Dela Cruz',
    name: 'Juan Dela Cruz',
    email: '',
    status: 'active',
    is_active: true,
    is_tenant_admin: false,
    role_id: 'role_cashier',
    role: { id: 'role_cashier', name: 'Cashier' },
    branches: [{ id: 'main', name: 'Corner Store' }],
    has_pos_pin: true,
    secret_method: 'pin',
  };
  expect({ status, data }).toEqual({ status: 201, data: { message: 'User created.', data: record } });
  expect((await shop.api.get<unknown>(`/users/${data.data.id}`)).data).toEqual(data.data);
  expect(await verifyUserLogin(shop.db, data.data.id, '0123')).toMatchObject({ name: 'Juan Dela Cruz' });

  const password = await shop.api.post('/users/invite', {
    name: 'Ana',
    role_id: 'role_owner',
    pin: ' ',
    password: ' six  ',
  });
  expect(password.data.data).toMatchObject({ secret_method: 'password', has_pos_pin: false, is_tenant_admin: true });
  expect(await verifyUserLogin(shop.db, password.data.data.id, ' six  ')).not.toBeNull();
});

test.each([
  [{ name: ' ', role_id: '' }, 'The name field is required.', 'name'],
  [{ name: 'Ana', role_id: 5 }, 'The role id field is required.', 'role_id'],
  [{ name: 'Ana', role_id: 'role_x' }, 'The selected role id is invalid.', 'role_id'],
  [
    { name: 'Ana', role_id: 'role_owner', pin: 1234, password: '  ' },
    'A PIN or password is required for the new user.',
    'pin',
  ],
  [{ name: 'Ana', role_id: 'role_owner', pin: ' 1234' }, 'PIN must be 4–6 digits.'],
  [{ name: 'Ana', role_id: 'role_owner', password: 'short' }, 'Password must be at least 6 characters.'],
])('the new user %j is refused', async (user, message, field?: string) => {
  await expect(shop.api.post('/users/invite', user)).rejects.toMatchObject(refusal(message, field));
  expect(await names('')).toEqual(['Owner']);
});

test('the list can be searched by name, role and state, ignoring case', async () => {
  await addStaff(shop.db, 'ÑIÑO', 'role_cashier');
  await addStaff(shop.db, 'ana', 'role_manager');
  const gone = await addStaff(shop.db, 'Zeny', 'role_cashier');
  await shop.api.patch(`/users/${gone.id}/deactivate`);

  expect(await names('')).toEqual(['ana', 'Owner', 'Zeny', 'ÑIÑO']);
  expect(await names('search=%20ñi')).toEqual(['ÑIÑO']);
  expect(await names('role_id=role_cashier&is_active=true')).toEqual(['ÑIÑO']);
  expect(await names('is_active=0')).toEqual(['Zeny']);
  const { data } = await shop.api.get<unknown>('/users?per_page=3&page=2');
  expect(data).toMatchObject({ data: { total: 4, last_page: 2, from: 4, to: 4, data: [{ name: 'ÑIÑO' }] } });
  expect((await shop.api.get<unknown>('/users/invitations')).data).toMatchObject({ data: [], total: 0, per_page: 20 });
});

test('a change keeps the fields that it does not name', async () => {
  const { id } = await addStaff(shop.db, 'Ana', 'role_cashier');
  const change = async (body: object) => (await shop.api.put<unknown>(`/users/${id}`, body)).data;
  expect(await change({ name: 'ANA', role_id: null })).toMatchObject({ name: 'ANA', role_id: 'role_cashier' });
  expect(await change({ role_id: 'role_manager' })).toMatchObject({ name: 'ANA', role: { name: 'Manager' } });
  expect(await change({ is_active: '0' })).toMatchObject({ name: 'ANA', status: 'inactive' });
  expect(await change({})).toMatchObject({ status: 'inactive' });
  await expect(change({ name: '' })).rejects.toMatchObject(refusal('The name field is required.', 'name'));
  await expect(change({ name: 'owner' })).rejects.toMatchObject(refusal('The name has already been taken.', 'name'));
  await expect(shop.api.put('/users/nobody', {})).rejects.toMatchObject({
    response: { status: 404, data: { message: 'User not found.' } },
  });
});

test('nobody gets a name that looks like somebody else’s, but who has one keeps it', async () => {
  const taken = refusal('The name has already been taken.', 'name');
  const hire = (name: string) => shop.api.post('/users/invite', { name, role_id: 'role_cashier', pin: '2222' });
  await hire('Maria  Santos\u200B');
  expect(await names('')).toEqual(['Maria Santos', 'Owner']);
  for (const name of ['MARIA   Santos', 'Ma\u00ADria Santos', 'Maria\u00A0Santos']) {
    await expect(hire(name)).rejects.toMatchObject(taken);
  }
  await expect(hire('\u200B')).rejects.toMatchObject(refusal('The name field is required.', 'name'));

  // From before names were compared this way.
  const twin = await addStaff(shop.db, 'Twin', 'role_cashier');
  await shop.db.run('UPDATE users SET name = ? WHERE id = ?', ['Maria  Santos', twin.id]);
  await shop.api.put(`/users/${twin.id}`, { name: 'Maria  Santos', role_id: 'role_manager' });
  await expect(shop.api.put(`/users/${twin.id}`, { name: 'Maria Santos' })).rejects.toMatchObject(taken);
  shop.as(twin);
  const rename = (first_name: string) => shop.api.put('/auth/profile/name', { first_name, last_name: 'Santos' });
  await expect(rename('Maria\u2060')).rejects.toMatchObject(refusal('The name has already been taken.', 'first_name'));
  await expect(rename('\u3164')).rejects.toMatchObject(refusal('The first name field is required.', 'first_name'));
  await rename('Marian');
  shop.as('owner');
  expect(await names('')).toEqual(['Maria Santos', 'Marian Santos', 'Owner']);
});

test('a deactivated user is signed out with the next request, and can return once reactivated', async () => {
  const ben = await addStaff(shop.db, 'Ben', 'role_owner');
  shop.as(ben);
  await shop.api.put(`/users/${ben.id}`, { is_active: false });
  await expect(shop.api.get('/users')).rejects.toMatchObject({ response: { status: 401 } });
  shop.as('owner');
  await shop.api.patch(`/users/${ben.id}/reactivate`);
  shop.as(ben);
  expect(await names('')).toEqual(['Ben', 'Owner']);
});

test('an owner gives a PIN to another user, and people change their own with the current one', async () => {
  const { data } = await shop.api.post('/users/invite', {
    name: 'Ana',
    role_id: 'role_cashier',
    password: 'pass word ',
  });
  const { id } = data.data;
  const setPin = (body: object) => shop.api.patch(`/users/${id}/pos-pin`, body);
  shop.as({ id });
  await expect(setPin({ current_pin: 'pass word', pin: '4321' })).rejects.toMatchObject(
    refusal('The current PIN is incorrect.', 'current_pin'),
  );
  await expect(setPin({ current_pin: 'pass word ', pin: '4321 ' })).rejects.toMatchObject(
    refusal('The pin must be between 4 and 6 digits.', 'pin'),
  );
  await expect(setPin({ current_pin: 'pass word ', pin: '4321' })).rejects.toMatchObject(
    refusal('The pin confirmation and pin must match.', 'pin_confirmation'),
  );
  await setPin({ current_pin: 'pass word ', pin: '4321', pin_confirmation: '4321' });
  expect(await verifyUserLogin(shop.db, id, '4321')).toMatchObject({ secretMethod: 'pin' });
  shop.as('owner');
  await setPin({ pin: '5555', pin_confirmation: '5555' });
  expect(await verifyUserLogin(shop.db, id, '5555')).not.toBeNull();
});

test('two owners can’t be deactivated at the same moment', async () => {
  const ben = await addStaff(shop.db, 'Ben', 'role_owner');
  const { data } = await shop.api.get<{ user: { id: string } }>('/auth/me');
  const outcomes = await Promise.allSettled([
    shop.api.patch(`/users/${ben.id}/deactivate`),
    shop.api.put(`/users/${data.user.id}`, { is_active: false }),
  ]);
  expect(outcomes).toMatchObject([
    { status: 'fulfilled' },
    { status: 'rejected', reason: refusal('Keep at least one active Owner.') },
  ]);
  expect(await names('is_active=1')).toEqual(['Owner']);
});

test('refusing to deactivate the last owner doesn’t sign out other requests', async () => {
  const me = () => shop.api.get<{ user: { id: string } }>('/auth/me');
  const { data } = await me();
  const leaving = shop.api.put(`/users/${data.user.id}`, { is_active: false });
  const others: Promise<unknown>[] = [];
  // One for each step of the transaction.
  for (let moment = 0; moment < 50; moment += 1) {
    others.push(me());
    await Promise.resolve();
  }
  await expect(leaving).rejects.toMatchObject(refusal('Keep at least one active Owner.'));
  await Promise.all(others);
});

test('a double tap creates one user', async () => {
  const ana = { name: 'Ana', role_id: 'role_cashier', pin: '2222' };
  await Promise.allSettled([shop.api.post('/users/invite', ana), shop.api.post('/users/invite', ana)]);
  expect(await names('')).toEqual(['Ana', 'Owner']);
});
