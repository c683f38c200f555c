import { isObject } from '@/rules/jsonObject';
import type { AuthUser } from '@/rules/records/AuthUser';
import { record, rows, str, text } from '@/rules/wire';

/** The signed-in user as a server's reply or the device holds it, kept whole. Ids may come as numbers. */
export function readAuthUser(value: unknown): AuthUser | null {
  if (!isObject(value) || text(value.id) === '') return null;
  const role = isObject(value.role) ? value.role : null;
  const tenant = record(value.tenant);
  return {
    ...value,
    id: text(value.id),
    first_name: text(value.first_name),
    last_name: text(value.last_name),
    email: text(value.email),
    is_tenant_admin: value.is_tenant_admin === true,
    role: role && {
      slug: str(role.slug) ?? undefined,
      name: str(role.name) ?? undefined,
      permissions: rows(role.permissions).map(({ name }) => ({ name: text(name) })),
    },
    branches: rows(value.branches).map(({ id, name, is_main: isMain }) => ({
      id: text(id),
      name: text(name),
      is_main: isMain === true,
    })),
    tenant: { ...tenant, name: text(tenant.name), preferences: record(tenant.preferences) },
    modules: record(value.modules) as Record<string, boolean>,
  };
}

export function defaultBranchId({ branches }: AuthUser): string | null {
  return (branches.find((branch) => branch.is_main) ?? branches[0])?.id ?? null;
}
