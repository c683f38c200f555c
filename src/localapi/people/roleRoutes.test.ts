import { afterEach, beforeEach, expect, test } from 'vitest';

import { LOCAL_CATALOG } from '@/rules/permissions';
import { refusal } from '@/testing/refusal';
import { openShop, type Shop } from '@/testing/shop';
import { addStaff } from '@/testing/staff';

let shop: Shop;
beforeEach(async () => {
  shop = await openShop();
});
afterEach(() => shop.close());

const entry = { id: 'pos.price.override', name: 'pos.price.override', module: 'pos', action: 'price.override' };

test('a role is created, renamed, given other permissions and deleted', async () => {
  const { status, data } = await shop.api.post('/admin/roles', {
    name: ' Night shift ',
    permission_ids: [entry.id, entry.id],
  });
  const { id } = data.data;
  const role = { id, slug: id, name: 'Night shift', is_system: false, is_owner: false, users_count: 0 };
  expect({ status, data }).toEqual({ status: 201, data: { data: { ...role, permissions: [entry] } } });

  await shop.api.put(`/admin/roles/${id}`, { name: 'NIGHT SHIFT' });
  await shop.api.put(`/admin/roles/${id}/permissions`, { permission_ids: ['users.read'] });
  expect((await shop.api.get<unknown>(`/admin/roles/${id}`)).data).toMatchObject({
    name: 'NIGHT SHIFT',
    permissions: [{ name: 'users.read' }],
  });

  await shop.api.delete(`/admin/roles/${id}`);
  await expect(shop.api.get(`/admin/roles/${id}`)).rejects.toMatchObject({
    response: { status: 404, data: { message: 'Role not found.' } },
  });
  expect(await shop.db.all('SELECT * FROM role_permissions WHERE role_id = ?', [id])).toEqual([]);
});

test('the list starts with the system’s roles, and an owner has all permissions', async () => {
  await shop.api.post('/admin/roles', { name: 'a helper' });
  const { data } = await shop.api.get<{ data: { name: string; permissions: { name: string }[] }[] }>('/admin/roles');
  expect(data.data.map(({ name }) => name)).toEqual(['Cashier', 'Manager', 'Owner', 'a helper']);
  expect(data.data[2]?.permissions.map(({ name }) => name)).toEqual(LOCAL_CATALOG);
  const catalog = await shop.api.get<{ data: unknown[] }>('/admin/roles/permissions');
  expect(catalog.data.data[0]).toMatchObject({ id: 'approvals.act' });
  expect(catalog.data.data).toHaveLength(80);
});

test.each([
  ['post', '', {}, 'name', 'The name field is required.'],
  [
    'post',
    '',
    { name: 'X', permission_ids: 'users.read' },
    'permission_ids',
    'The permission ids field must be an array.',
  ],
  [
    'post',
    '',
    { name: 'X', permission_ids: ['users.read', 5] },
    'permission_ids.1',
    'The selected permission_ids.1 is invalid.',
  ],
  ['put', '/role_manager', { name: 'X' }, undefined, 'System roles cannot be renamed.'],
  ['put', '/role_manager/permissions', {}, 'permission_ids', 'The permission ids field is required.'],
] as const)('%s /admin/roles%s with %j is refused', async (method, path, data, field, message) => {
  await expect(shop.api.request({ method, url: `/admin/roles${path}`, data })).rejects.toMatchObject(
    refusal(message, field),
  );
});

test('changed permissions of a role apply to its users with their next request', async () => {
  const ana = await addStaff(shop.db, 'Ana', 'role_cashier');
  await shop.api.put('/admin/roles/role_cashier/permissions', { permission_ids: ['users.read'] });
  shop.as(ana);
  expect((await shop.api.get('/users')).status).toBe(200);
  shop.as('owner');
  await shop.api.put('/admin/roles/role_cashier/permissions', { permission_ids: [] });
  shop.as(ana);
  await expect(shop.api.get('/users')).rejects.toMatchObject({ response: { status: 403 } });
});
