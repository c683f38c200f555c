import type { AppDbTx } from '@/devicedb/AppDb';

export interface LocalRole {
  id: string;
  name: string;
  isSystem: boolean;
  userCount: number;
  permissions: string[];
}

interface RoleRow {
  id: string;
  name: string;
  is_system: number;
  user_count: number;
  permissions: string;
}

/** The system's own roles come first. */
export async function listRoles(db: AppDbTx): Promise<LocalRole[]> {
  const rows = await db.all<RoleRow>(
    `SELECT id, name, is_system,
      (SELECT COUNT(*) FROM users WHERE role_id = roles.id) AS user_count,
      (SELECT json_group_array(permission) FROM role_permissions WHERE role_id = roles.id) AS permissions
    FROM roles ORDER BY is_system DESC, name COLLATE NOCASE`,
  );
  return rows.map((row) => ({
    id: row.id,
    name: row.name,
    isSystem: row.is_system === 1,
    userCount: row.user_count,
    permissions: JSON.parse(row.permissions),
  }));
}
