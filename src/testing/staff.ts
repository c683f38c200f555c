import type { AppDb } from '@/devicedb/AppDb';
import { insertRow } from '@/devicedb/rows';
import { createUser } from '@/localapi/people/users';

/** Somebody with a role of the system, or with a new role that has these permissions. */
export async function addStaff(
  db: AppDb,
  name: string,
  access: 'role_owner' | 'role_manager' | 'role_cashier' | string[],
  pin = '2222',
): Promise<{ id: string }> {
  const roleId = typeof access === 'string' ? access : `role_of_${name}`;
  if (typeof access !== 'string') {
    await insertRow(db, 'roles', { id: roleId, name: roleId, created_at: new Date().toISOString() });
    for (const permission of access) await insertRow(db, 'role_permissions', { role_id: roleId, permission });
  }
  return createUser(db, { name, roleId, method: 'pin', secret: pin, actor: 'bootstrap' });
}
