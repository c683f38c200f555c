export interface UserRecord {
  id: string;
  first_name: string;
  last_name: string;
  name: string;
  /** Empty on a device of its own. */
  email: string;
  status: 'active' | 'inactive';
  is_active: boolean;
  is_tenant_admin: boolean;
  role_id: string;
  role: { id: string; name: string } | null;
  branches: { id: string; name: string }[];
  has_pos_pin: boolean;
  secret_method: 'pin' | 'password';
  /** Only a server keeps it. */
  last_login_at?: string | null;
}

export interface RoleRecord {
  id: string;
  name: string;
  slug: string;
  /** Only a server has one. */
  description?: string | null;
  is_system: boolean;
  is_owner: boolean;
  users_count: number;
  permissions: PermissionRecord[];
}

export interface PermissionRecord {
  id: string;
  name: string;
  module: string;
  action: string;
}

/** Somebody whom a server has asked by e-mail to work here. */
export interface InvitationRecord {
  id: string;
  name: string;
  email: string;
  role: { id: string; name: string };
  invited_by: { first_name: string; last_name: string };
  created_at: string;
  expires_at: string;
  accepted_at: string | null;
}
