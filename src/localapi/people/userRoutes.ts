import type { AppDbTx } from '@/devicedb/AppDb';
import { inTransaction } from '@/devicedb/inTransaction';
import { getStoreSettings } from '@/devicedb/storeSettings';
import { beyond, requirePermission, signedIn } from '@/localapi/core/guards';
import { bool, firstParam, slicePage, trimmed } from '@/localapi/core/params';
import { fail, invalid, ok } from '@/localapi/core/replies';
import type { RouteContext, Router } from '@/localapi/core/Router';
import type { LocalUser, SessionUser } from '@/localapi/core/SessionUser';
import { isOwner, PERMISSIONS, ROLE_OWNER } from '@/rules/permissions';
import type { UserRecord } from '@/rules/records/PeopleRecords';

import { localBranch, splitName } from './localIdentity';
import { listRoles, type LocalRole } from './roles';
import { verifyUserLogin } from './secretChecks';
import { hashSecret, isPin, secretText, validateSecret } from './secrets';
import { findUser, freeUserName, insertUserTx, listUsers, setUserSecretTx, updateUserTx } from './users';
import { visibleName } from './visibleName';

export function registerUsers(router: Router): void {
  router.get('/users', searchUsers);
  router.post('/users/invite', inviteUser);
  router.get('/users/invitations', listInvitations);
  router.post('/users/invitations/:id/resend', resendInvitation);
  router.delete('/users/invitations/:id', cancelInvitation);
  router.get('/users/:id', showUser);
  router.put('/users/:id', updateUser);
  router.patch('/users/:id/deactivate', deactivateUser);
  router.patch('/users/:id/reactivate', reactivateUser);
  router.patch('/users/:id/pos-pin', setPin);
  router.delete('/users/:id/pos-pin', removePin);
}

async function searchUsers(context: RouteContext) {
  requirePermission(context, 'users.read');
  const { db, query } = context;
  const search = firstParam(query.search)?.trim().toLowerCase() ?? '';
  const roleId = firstParam(query.role_id);
  const active = query.is_active === undefined ? null : bool(firstParam(query.is_active));
  const found = (await listUsers(db)).filter(
    (user) =>
      user.name.toLowerCase().includes(search) &&
      (!roleId || user.roleId === roleId) &&
      (active === null || user.isActive === active),
  );
  const page = slicePage(found, query, 20);
  const branch = localBranch(await getStoreSettings(db));
  return { data: { ...page, data: page.data.map((user) => wireUser(user, branch)) } };
}

/** Nobody gets an invitation: the new user can unlock the device at once. */
async function inviteUser(context: RouteContext) {
  const caller = requirePermission(context, PERMISSIONS.usersManage);
  const { body, db } = context;
  const method = trimmed(body.pin) ? 'pin' : 'password';
  const secret = secretText(body[method]);
  const secretHash = await hashSecret(secret);
  const data = await inTransaction(db, async (tx) => {
    const name = await freeName(tx, body.name);
    const roleId = trimmed(body.role_id) ?? invalid('role_id', 'The role id field is required.');
    assertAssignable(caller, await findRole(tx, roleId));
    if (!trimmed(secret)) invalid('pin', 'A PIN or password is required for the new user.');
    validateSecret(method, secret);
    const { id } = await insertUserTx(tx, { name, roleId, method }, secretHash);
    return readUser(tx, id);
  });
  return ok({ message: 'User created.', data }, 201);
}

function listInvitations(context: RouteContext) {
  requirePermission(context, 'users.read');
  return slicePage([], context.query, 20);
}

function resendInvitation(context: RouteContext) {
  requirePermission(context, PERMISSIONS.usersManage);
  return { message: 'Invitations are not used offline.' };
}

function cancelInvitation(context: RouteContext) {
  requirePermission(context, PERMISSIONS.usersManage);
  return { message: 'Invitation cancelled.' };
}

async function showUser(context: RouteContext) {
  requirePermission(context, 'users.read');
  return readUser(context.db, context.params.id);
}

async function updateUser(context: RouteContext) {
  const caller = requirePermission(context, PERMISSIONS.usersManage);
  const { body, db, params } = context;
  return inTransaction(db, async (tx) => {
    const user = await manageableUser(tx, caller, params.id);
    const name = 'name' in body ? await freeName(tx, body.name, user) : user.name;
    const roleId = trimmed(body.role_id) ?? user.roleId;
    if (trimmed(body.role_id)) {
      const role = await findRole(tx, roleId);
      if (user.id === caller.id && roleId !== user.roleId && !isOwner(caller.permissions)) {
        fail(403, 'You cannot change your own role.');
      }
      assertAssignable(caller, role);
    }
    const isActive = 'is_active' in body ? bool(body.is_active) : user.isActive;
    await updateUserTx(tx, user, { name, roleId, isActive });
    return readUser(tx, user.id);
  });
}

async function deactivateUser(context: RouteContext) {
  const caller = requirePermission(context, PERMISSIONS.usersManage);
  if (context.params.id === caller.id) fail(422, 'You cannot deactivate your own account.');
  await setActive(context, caller, false);
  return { message: 'User deactivated and sessions revoked.' };
}

async function reactivateUser(context: RouteContext) {
  await setActive(context, requirePermission(context, PERMISSIONS.usersManage), true);
  return { message: 'User reactivated.' };
}

async function setActive({ db, params }: RouteContext, caller: SessionUser, isActive: boolean) {
  await db.transaction(async (tx) => updateUserTx(tx, await manageableUser(tx, caller, params.id), { isActive }));
}

async function setPin(context: RouteContext) {
  const caller = signedIn(context);
  const { body, db, params } = context;
  const isOwn = params.id === caller.id;
  if (!isOwn) requirePermission(context, PERMISSIONS.usersManage);
  else if (!(await verifyUserLogin(db, caller.id, secretText(body.current_pin)))) {
    invalid('current_pin', 'The current PIN is incorrect.');
  }
  const pin = secretText(body.pin);
  const secretHash = await hashSecret(pin);
  await db.transaction(async (tx) => {
    const user = await manageableUser(tx, caller, params.id);
    if (!isPin(pin)) invalid('pin', 'The pin must be between 4 and 6 digits.');
    if (body.pin_confirmation !== pin) invalid('pin_confirmation', 'The pin confirmation and pin must match.');
    await setUserSecretTx(tx, user.id, 'pin', secretHash);
  });
  return { message: 'POS PIN updated successfully.' };
}

function removePin(context: RouteContext) {
  requirePermission(context, PERMISSIONS.usersManage);
  fail(422, 'Local accounts always need a PIN or password. Set a new PIN instead.');
}

/** Only someone who has all permissions of a user can change that user. */
async function manageableUser(tx: AppDbTx, caller: SessionUser, id: string | undefined): Promise<SessionUser> {
  const user = await findUser(tx, id);
  if (beyond(caller, user.permissions).length > 0) {
    fail(403, 'You cannot manage a user with more access than your own.');
  }
  return user;
}

async function findRole(tx: AppDbTx, id: string): Promise<LocalRole> {
  const role = (await listRoles(tx)).find((known) => known.id === id);
  return role ?? invalid('role_id', 'The selected role id is invalid.');
}

function assertAssignable(caller: SessionUser, role: LocalRole): void {
  if (beyond(caller, role.permissions).length > 0) {
    fail(403, 'You cannot assign a role with more access than your own.');
  }
}

async function freeName(tx: AppDbTx, value: unknown, present?: LocalUser): Promise<string> {
  const name = trimmed(value);
  if (!name || !visibleName(name)) invalid('name', 'The name field is required.');
  return (await freeUserName(tx, name, present)) ?? invalid('name', 'The name has already been taken.');
}

async function readUser(db: AppDbTx, id: string | undefined) {
  return wireUser(await findUser(db, id), localBranch(await getStoreSettings(db)));
}

function wireUser(user: LocalUser, branch: { id: string; name: string }): UserRecord {
  return {
    id: user.id,
    ...splitName(user.name),
    name: user.name,
    email: '',
    status: user.isActive ? 'active' : 'inactive',
    is_active: user.isActive,
    is_tenant_admin: user.roleId === ROLE_OWNER,
    role_id: user.roleId,
    role: { id: user.roleId, name: user.roleName },
    branches: [branch],
    has_pos_pin: user.secretMethod === 'pin',
    secret_method: user.secretMethod,
  };
}
