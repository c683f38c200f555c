import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import { putChanges, type Edited } from '@/client/http/putChanges';
import { underKey } from '@/client/http/underKey';
import { recordOf } from '@/client/http/recordOf';
import { userHasAll } from '@/client/session/access';
import { isLocalBackend } from '@/rules/activeMode';
import type { AuthUser } from '@/rules/records/AuthUser';
import type { PermissionRecord, RoleRecord } from '@/rules/records/PeopleRecords';
import { bool, num, pageOf, record, rows, str, text } from '@/rules/wire';

export interface RoleRow {
  id: string;
  name: string;
  description: string | null;
  /** It comes with the system, and can't be deleted. */
  isSystem: boolean;
  isOwner: boolean;
  usersCount: number;
  permissionIds: readonly string[];
}

/** Something that a role may allow. */
export interface PermissionRow {
  id: string;
  module: string | null;
  action: string;
}

export interface RolePermissions {
  id: string;
  permissionIds: readonly string[];
}

/** A device asks for more than the right to change roles. */
export function mayDeleteRoles(user: AuthUser | null): boolean {
  return userHasAll(user, isLocalBackend() ? ['roles.delete', 'users.manage'] : 'roles.update');
}

export async function fetchRoles(): Promise<RoleRow[]> {
  return pageOf((await api.get<unknown>(EP.ADMIN.ROLES)).data, mapRole).rows;
}

export function mapRole(wire: unknown): RoleRow {
  const { id, name, description, is_system, is_owner, users_count, permissions } = record<RoleRecord>(wire);
  return {
    id: text(id),
    name: text(name),
    description: str(description),
    isSystem: bool(is_system, false),
    isOwner: bool(is_owner, false),
    usersCount: num(users_count),
    permissionIds: rows<PermissionRecord>(permissions).map((permission) => text(permission.id)),
  };
}

export async function fetchPermissions(): Promise<PermissionRow[]> {
  return pageOf((await api.get<unknown>(EP.ADMIN.PERMISSIONS)).data, mapPermission).rows;
}

function mapPermission(wire: unknown): PermissionRow {
  const { id, module, action } = record<PermissionRecord>(wire);
  return { id: text(id), module: str(module), action: text(action) };
}

/** Creates a role without permissions and returns its id. */
export async function createRole({ name }: { name: string }, key: string): Promise<string> {
  const body = { name: name.trim(), permission_ids: [] };
  return text(recordOf<RoleRecord>((await api.post<unknown>(EP.ADMIN.ROLES, body, underKey(key))).data).id);
}

/** Returns what the role may do now, also by what others have changed. */
export async function saveRolePermissions(draft: Edited<RolePermissions>): Promise<readonly string[]> {
  const body = ({ permissionIds }: RolePermissions) => ({ permission_ids: permissionIds });
  const reply = await putChanges(EP.ADMIN.ROLE_PERMISSIONS(draft.id), draft, body, {
    read: async ({ id }) => (await fetchRoles()).find((role) => role.id === id),
  });
  const role = recordOf<RoleRecord>(reply);
  // A server may not return them.
  return Array.isArray(role.permissions) ? mapRole(role).permissionIds : draft.permissionIds;
}

export async function deleteRole(id: string): Promise<void> {
  await api.delete(EP.ADMIN.ROLE(id));
}

/** The module switch that some kinds of permissions depend on. */
const SWITCHES = new Map([
  ['abc', 'animal_bite_center'],
  ['patients', 'animal_bite_center'],
  ['clinic_staff', 'animal_bite_center'],
  ...[
    'pharmacy',
    'pos',
    'distribution',
    'loyalty',
    'orders',
    'quotations',
    'invoices',
    'credit_notes',
    'customers',
    'expenses',
    'reports',
    'inventory',
  ].map((name) => [name, name] as const),
]);

/** Not every workspace has these modules: without a switch they count as off. */
const EXTRAS = new Set(['animal_bite_center', 'pharmacy', 'pos', 'distribution', 'loyalty']);

/** Whether the workspace uses the module that a permission, or a kind of permissions, belongs to. */
export function roleModuleGate(user: AuthUser | null): (permission?: string | null) => boolean {
  const modules: Partial<Record<string, boolean>> = user?.modules ?? {};
  return (permission) => {
    const name = SWITCHES.get(permission?.split('.')[0] ?? '');
    return name === undefined || (modules[name] ?? !EXTRAS.has(name));
  };
}
