import type { AuthUser } from '@/rules/records/AuthUser';

/** A signed-in user who may do nothing yet. */
export function guest(user: Partial<AuthUser> = {}): AuthUser {
  return {
    id: 'u1',
    first_name: 'Ana',
    last_name: '',
    email: '',
    is_tenant_admin: false,
    role: null,
    branches: [],
    tenant: { name: 'Corner Store' },
    modules: {},
    ...user,
  };
}
