import type { AuthUser } from '@/rules/records/AuthUser';

/** A signed-in user without any permissions yet. */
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
