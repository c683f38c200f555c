import type { AppDbTx } from '@/devicedb/AppDb';

import type { SessionUser } from './SessionUser';

interface UserRow {
  id: string;
  name: string;
  role_id: string;
  role_name: string;
  is_active: number;
  secret_method: 'pin' | 'password';
  permissions: string;
}

export async function getSessionUser(db: AppDbTx, id: string): Promise<SessionUser | null> {
  const [row] = await db.all<UserRow>(
    `SELECT users.id, users.name, users.role_id, roles.name AS role_name, users.is_active, users.secret_method,
      (SELECT json_group_array(permission) FROM role_permissions WHERE role_id = roles.id) AS permissions
    FROM users JOIN roles ON roles.id = users.role_id
    WHERE users.id = ?`,
    [id],
  );
  if (!row) return null;
  return {
    id: row.id,
    name: row.name,
    roleId: row.role_id,
    roleName: row.role_name,
    isActive: row.is_active === 1,
    secretMethod: row.secret_method,
    permissions: JSON.parse(row.permissions),
  };
}
