import type { AppDbTx } from '@/devicedb/AppDb';
import { inTransaction } from '@/devicedb/inTransaction';
import { insertRow, saveRow } from '@/devicedb/rows';
import { beyond, requirePermission } from '@/localapi/core/guards';
import { isNameTaken } from '@/localapi/core/namesakes';
import { trimmed } from '@/localapi/core/params';
import { fail, invalid, notFound, ok } from '@/localapi/core/replies';
import type { RouteContext, Router } from '@/localapi/core/Router';
import type { SessionUser } from '@/localapi/core/SessionUser';
import { isMade, requestId } from '@/localapi/core/requestId';
import { isOwner, LOCAL_CATALOG } from '@/rules/permissions';
import type { PermissionRecord, RoleRecord } from '@/rules/records/PeopleRecords';

import { effectivePermissions } from './localIdentity';
import { listRoles, type LocalRole } from './roles';
import { assertCanManageUsers } from './users';

export function registerRoles(router: Router): void {
  router.get('/admin/roles', listAll);
  router.get('/admin/roles/permissions', listCatalog);
  router.get('/admin/roles/:id', showRole);
  router.post('/admin/roles', createRole);
  router.put('/admin/roles/:id', renameRole);
  router.put('/admin/roles/:id/permissions', changePermissions);
  router.delete('/admin/roles/:id', deleteRole);
}

async function listAll(context: RouteContext) {
  requirePermission(context, 'users.read');
  return { data: (await listRoles(context.db)).map((role) => wireRole(role)) };
}

function listCatalog(context: RouteContext) {
  requirePermission(context, 'users.read');
  return { data: [...LOCAL_CATALOG].sort().map((name) => permissionEntry(name)) };
}

async function showRole(context: RouteContext) {
  requirePermission(context, 'users.read');
  return wireRole(await findRole(context.db, context.params.id));
}

async function createRole(context: RouteContext) {
  const caller = requirePermission(context, 'roles.create');
  const { body, db } = context;
  const name = requiredName(body.name);
  const permissions = 'permission_ids' in body ? grantable(caller, body.permission_ids) : [];
  const id = await requestId(context);
  const role = await inTransaction(db, async (tx) => {
    if (await isMade(tx, 'roles', id)) return findRole(tx, id);
    await assertNameFree(tx, name);
    await insertRow(tx, 'roles', { id, name, is_system: 0, created_at: new Date().toISOString() });
    await setPermissionsTx(tx, id, permissions);
    return findRole(tx, id);
  });
  return ok({ data: wireRole(role) }, 201);
}

async function renameRole(context: RouteContext) {
  const caller = requirePermission(context, 'roles.update');
  const { body, db, params } = context;
  const renamed = await inTransaction(db, async (tx) => {
    const role = await findRole(tx, params.id);
    if (role.isSystem) fail(422, 'System roles cannot be renamed.');
    assertManageable(caller, role);
    const name = requiredName(body.name);
    await assertNameFree(tx, name, role.id);
    await saveRow(tx, 'roles', role.id, { name });
    return { ...role, name };
  });
  return { data: wireRole(renamed) };
}

async function changePermissions(context: RouteContext) {
  const caller = requirePermission(context, 'roles.update');
  const { body, db, params } = context;
  const changed = await inTransaction(db, async (tx) => {
    const role = await findRole(tx, params.id);
    if (isOwner(role.permissions)) fail(422, 'Owner role permissions cannot be modified.');
    if (role.id === caller.roleId && !isOwner(caller.permissions)) {
      fail(403, 'You cannot change the permissions of your own role.');
    }
    assertManageable(caller, role);
    if (!('permission_ids' in body)) invalid('permission_ids', 'The permission ids field is required.');
    await setPermissionsTx(tx, role.id, grantable(caller, body.permission_ids));
    return findRole(tx, role.id);
  });
  return { data: wireRole(changed) };
}

async function deleteRole(context: RouteContext) {
  const caller = requirePermission(context, 'roles.delete');
  const { db, params } = context;
  await db.transaction(async (tx) => {
    const role = await findRole(tx, params.id);
    if (role.isSystem) fail(422, 'System roles cannot be deleted.');
    if (role.userCount > 0) fail(422, 'Cannot delete a role that has users assigned to it.');
    assertManageable(caller, role);
    assertCanManageUsers(caller);
    await tx.run('DELETE FROM roles WHERE id = ?', [role.id]);
  });
  return { message: 'Role deleted.' };
}

async function findRole(db: AppDbTx, id: string | undefined): Promise<LocalRole> {
  return (await listRoles(db)).find((role) => role.id === id) ?? notFound('Role');
}

/** Someone who could remove permissions from a role could then manage its users, and sign in as one of them. */
function assertManageable(caller: SessionUser, role: LocalRole): void {
  if (beyond(caller, role.permissions).length > 0) {
    fail(403, 'You cannot manage a role with more access than your own.');
  }
}

function requiredName(value: unknown): string {
  return trimmed(value) ?? invalid('name', 'The name field is required.');
}

async function assertNameFree(tx: AppDbTx, name: string, exceptId?: string): Promise<void> {
  if (isNameTaken(await listRoles(tx), name, exceptId)) invalid('name', 'The name has already been taken.');
}

/** The permissions that a request lists. All must exist, and the caller must have them. */
function grantable(caller: SessionUser, names: unknown): string[] {
  if (!Array.isArray(names)) invalid('permission_ids', 'The permission ids field must be an array.');
  const unknown = names.findIndex((name) => !LOCAL_CATALOG.includes(name));
  if (unknown >= 0) invalid(`permission_ids.${unknown}`, `The selected permission_ids.${unknown} is invalid.`);
  const [refused] = beyond(caller, names);
  if (refused !== undefined) {
    invalid(`permission_ids.${names.indexOf(refused)}`, `You cannot grant ${refused}: you don't hold it.`);
  }
  return names;
}

async function setPermissionsTx(tx: AppDbTx, roleId: string, permissions: string[]): Promise<void> {
  await tx.run('DELETE FROM role_permissions WHERE role_id = ?', [roleId]);
  await tx.run('INSERT OR IGNORE INTO role_permissions (role_id, permission) SELECT ?, value FROM json_each(?)', [
    roleId,
    JSON.stringify(permissions),
  ]);
}

function wireRole(role: LocalRole): RoleRecord {
  return {
    id: role.id,
    name: role.name,
    slug: role.id,
    is_system: role.isSystem,
    is_owner: isOwner(role.permissions),
    users_count: role.userCount,
    permissions: effectivePermissions(role.permissions).map((name) => permissionEntry(name)),
  };
}

function permissionEntry(name: string): PermissionRecord {
  const [module = '', ...action] = name.split('.');
  return { id: name, name, module, action: action.join('.') };
}
