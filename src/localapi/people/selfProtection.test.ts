import { afterAll, beforeAll, expect, test } from 'vitest';

import { insertRow } from '@/devicedb/rows';
import { LOCAL_CATALOG } from '@/rules/permissions';
import { openShop, type Shop } from '@/testing/shop';
import { addStaff } from '@/testing/staff';

const CASHIER = ['pos.transactions.read', 'pos.transactions.create'];
const OFFICE = [...CASHIER, 'users.read', 'users.manage', 'roles.create', 'roles.update', 'roles.delete'];

let shop: Shop;
let people: Record<string, { id: string }>;

beforeAll(async () => {
  shop = await openShop();
  const { data } = await shop.api.get<{ user: { id: string } }>('/auth/me');
  people = {
    owner: data.user,
    /** Manages people and roles, but not the shop. */
    ofelia: await addStaff(shop.db, 'ofelia', OFFICE),
    manny: await addStaff(shop.db, 'manny', 'role_manager'),
    cora: await addStaff(shop.db, 'cora', CASHIER),
    /** May change roles, but no accounts. */
    rolly: await addStaff(shop.db, 'rolly', ['roles.delete', 'roles.update']),
    gone: await addStaff(shop.db, 'gone', 'role_manager'),
  };
  await shop.api.patch(`/users/${people.gone?.id}/deactivate`);
  for (const id of ['unused', 'auditor']) await insertRow(shop.db, 'roles', { id, name: id, created_at: '2026-01-01' });
  await insertRow(shop.db, 'role_permissions', { role_id: 'auditor', permission: 'reports.read' });
});
afterAll(() => shop.close());

const accounts = async () => [
  await shop.db.all('SELECT * FROM users ORDER BY id'),
  await shop.db.all('SELECT * FROM roles ORDER BY id'),
  await shop.db.all('SELECT * FROM role_permissions ORDER BY role_id, permission'),
];

const NOT_SIGNED_IN = [401, 'Unauthenticated.'] as const;
const UNAUTHORIZED = [403, 'This action is unauthorized.'] as const;
const BEYOND_ROLE = [403, 'You cannot assign a role with more access than your own.'] as const;
const BEYOND_OTHER_ROLE = [403, 'You cannot manage a role with more access than your own.'] as const;
const BEYOND_USER = [403, 'You cannot manage a user with more access than your own.'] as const;
const LAST_OWNER = [422, 'Keep at least one active Owner.'] as const;
const NAME_TAKEN = [422, 'The name has already been taken.'] as const;

// Most of these requests are also wrong in a second way: the listed refusal has to come first.
test.each([
  ['nobody', 'hires an owner', 'post /users/invite', { name: 'X', role_id: 'role_owner', pin: '1111' }, NOT_SIGNED_IN],
  ['cora', 'hires an owner', 'post /users/invite', { name: 'X', role_id: 'role_owner', pin: '1111' }, UNAUTHORIZED],
  ['ofelia', 'hires an owner', 'post /users/invite', { name: 'X', role_id: 'role_owner' }, BEYOND_ROLE],
  ['ofelia', 'hires a manager', 'post /users/invite', { name: 'X', role_id: 'role_manager', pin: '1' }, BEYOND_ROLE],
  ['ofelia', 'passes as the owner', 'post /users/invite', { name: ' OWNER ', role_id: 'no role' }, NAME_TAKEN],
  ['cora', 'passes as the owner', 'put /auth/profile/name', { first_name: 'owner' }, NAME_TAKEN],

  ['cora', 'becomes an owner', 'put /users/:cora', { role_id: 'role_owner' }, UNAUTHORIZED],
  [
    'ofelia',
    'becomes an owner',
    'put /users/:ofelia',
    { role_id: 'role_owner' },
    [403, 'You cannot change your own role.'],
  ],
  ['ofelia', 'makes a friend a manager', 'put /users/:cora', { role_id: 'role_manager' }, BEYOND_ROLE],
  ['ofelia', 'makes the owner a cashier', 'put /users/:owner', { name: '', role_id: 'role_cashier' }, BEYOND_USER],
  ['ofelia', 'throws the owner out', 'patch /users/:owner/deactivate', {}, BEYOND_USER],
  ['ofelia', 'lets a dismissed manager back in', 'patch /users/:gone/reactivate', {}, BEYOND_USER],
  ['ofelia', "takes over the owner's account", 'patch /users/:owner/pos-pin', { pin: '1' }, BEYOND_USER],
  ['manny', "takes over a cashier's account", 'patch /users/:cora/pos-pin', { pin: '1' }, UNAUTHORIZED],
  [
    'cora',
    'takes over an unlocked device',
    'patch /users/:cora/pos-pin',
    { pin: '1' },
    [422, 'The current PIN is incorrect.'],
  ],
  [
    'cora',
    'takes over an unlocked device by the profile',
    'put /auth/profile/password',
    { current_password: '9999', password: '1' },
    [422, 'Current password is incorrect.'],
  ],

  [
    'ofelia',
    'gives her own role more',
    'put /admin/roles/role_of_ofelia/permissions',
    {},
    [403, 'You cannot change the permissions of your own role.'],
  ],
  [
    'ofelia',
    "gives a friend's role more",
    'put /admin/roles/role_of_cora/permissions',
    { permission_ids: ['users.read', 'settings.manage'] },
    [422, "You cannot grant settings.manage: you don't hold it.", 'permission_ids.1'],
  ],
  [
    'ofelia',
    'empties the role of the managers',
    'put /admin/roles/role_manager/permissions',
    { permission_ids: [] },
    BEYOND_OTHER_ROLE,
  ],
  ['ofelia', 'renames a role that may do more', 'put /admin/roles/auditor', { name: 'X' }, BEYOND_OTHER_ROLE],
  ['ofelia', 'deletes a role that may do more', 'delete /admin/roles/auditor', {}, BEYOND_OTHER_ROLE],
  [
    'ofelia',
    'makes a role that may do more',
    'post /admin/roles',
    { name: 'Owner', permission_ids: ['settings.manage'] },
    [422, "You cannot grant settings.manage: you don't hold it.", 'permission_ids.0'],
  ],
  [
    'ofelia',
    'makes a second owner role',
    'post /admin/roles',
    { name: 'Boss', permission_ids: ['settings.manage', '*'] },
    [422, 'The selected permission_ids.1 is invalid.', 'permission_ids.1'],
  ],
  ['ofelia', 'makes a role that looks like the owner', 'post /admin/roles', { name: 'OWNER' }, NAME_TAKEN],
  [
    'rolly',
    'cripples the owner',
    'put /admin/roles/role_owner/permissions',
    {},
    [422, 'Owner role permissions cannot be modified.'],
  ],
  ['rolly', 'deletes the owner role', 'delete /admin/roles/role_owner', {}, [422, 'System roles cannot be deleted.']],
  [
    'rolly',
    "deletes a friend's role",
    'delete /admin/roles/role_of_cora',
    {},
    [422, 'Cannot delete a role that has users assigned to it.'],
  ],
  [
    'rolly',
    'deletes an unused role',
    'delete /admin/roles/unused',
    {},
    [422, 'You don’t have permission to manage users.'],
  ],

  [
    'owner',
    'locks themselves out',
    'patch /users/:owner/deactivate',
    {},
    [422, 'You cannot deactivate your own account.'],
  ],
  ['owner', 'leaves as the last owner', 'put /users/:owner', { is_active: false }, LAST_OWNER],
  ['owner', 'steps down as the last owner', 'put /users/:owner', { role_id: 'role_manager' }, LAST_OWNER],
  [
    'owner',
    'takes a PIN away',
    'delete /users/:owner/pos-pin',
    {},
    [422, 'Local accounts always need a PIN or password. Set a new PIN instead.'],
  ],
] as const)('%s %s: refused', async (who, _, request, body, [status, message, field]) => {
  const before = await accounts();
  const [method, url] = request.replace(/:(\w+)/, (_id, name) => people[name]?.id ?? '').split(' ');
  shop.as(people[who] ?? null);
  await expect(shop.api.request({ method, url, data: body })).rejects.toMatchObject({
    response: { status, data: { message, ...(field && { errors: { [field]: [message] } }) } },
  });
  expect(await accounts()).toEqual(before);
});

test('an owner may do what others may not', async () => {
  shop.as('owner');
  const { data } = await shop.api.post('/admin/roles', { name: 'Deputy', permission_ids: LOCAL_CATALOG });
  await shop.api.put(`/users/${people.cora?.id}`, { role_id: data.data.id });
  await shop.api.put(`/users/${people.manny?.id}`, { role_id: 'role_owner' });
  await shop.api.put(`/users/${people.owner?.id}`, { role_id: 'role_manager' });
  expect(await shop.db.all("SELECT name FROM users WHERE role_id = 'role_owner'")).toEqual([{ name: 'manny' }]);
});
