import { isObject } from '@/rules/jsonObject';
import type { AuthUser } from '@/rules/records/AuthUser';
import { bool, record, rows, str, text } from '@/rules/wire';

/** The signed-in user as a server's reply or the device holds it, kept whole. Ids may come as numbers. */
export function readAuthUser(value: unknown): AuthUser | null {
  const user = record<AuthUser>(value);
  if (!isObject(value) || text(user.id) === '') return null;
  const role = record(user.role);
  const tenant = record(user.tenant);
  return {
    ...value,
    id: text(user.id),
    first_name: text(user.first_name),
    last_name: text(user.last_name),
    email: text(user.email),
    is_tenant_admin: bool(user.is_tenant_admin, false),
    role: !isObject(user.role)
      ? null
      : {
          slug: str(role.slug) ?? undefined,
          name: str(role.name) ?? undefined,
          permissions: rows(role.permissions).map(({ name }) => ({ name: text(name) })),
        },
    branches: rows(user.branches).map(({ id, name, is_main: isMain }) => ({
      id: text(id),
      name: text(name),
      is_main: bool(isMain, false),
    })),
    tenant: { ...tenant, name: text(tenant.name), preferences: record(tenant.preferences) },
    modules: record(user.modules) as Record<string, boolean>,
  };
}

export function defaultBranchId({ branches }: AuthUser): string | null {
  return (branches.find((branch) => branch.is_main) ?? branches[0])?.id ?? null;
}
