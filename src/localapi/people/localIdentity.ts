import type { StoreSettings } from '@/devicedb/storeSettings';
import type { SessionUser } from '@/localapi/core/SessionUser';
import type { AuthUser } from '@/rules/records/AuthUser';
import { isOwner, LOCAL_CATALOG } from '@/rules/permissions';
import type { TenantRecord } from '@/rules/records/TenantRecord';

/** Stands in for the server's workspace, branch and token. No local route reads them. */
export const LOCAL_TENANT = 'local';
export const LOCAL_BRANCH_ID = 'main';
export const LOCAL_TOKEN = 'local';

const LOCAL_MODULES = {
  products: true,
  inventory: true,
  orders: true,
  invoices: false,
  customers: true,
  expenses: true,
  distribution: true,
  price_levels: true,
  loyalty: true,
  approvals: true,
  pos: true,
  stock: true,
  expiry: true,
  animal_bite_center: false,
  pharmacy: false,
  branch_catalog: false,
};

const PROFILE_FIELDS = [
  'address',
  'phone',
  'tin',
  'city',
  'province',
  'postal_code',
  'country',
  'tagline',
  'email',
  'website',
  'fda_license_no',
  'business_permit_no',
  'logo_url',
] as const;

/** The unlocked user in the form of an online sign-in's reply. */
export function toAuthUser(user: SessionUser, store: StoreSettings | null, tenant: TenantRecord | null): AuthUser {
  const profile = PROFILE_FIELDS.map((field) => [field, tenant?.[field]]).filter(([, value]) => value);
  return {
    id: user.id,
    ...splitName(user.name),
    email: '',
    secret_method: user.secretMethod,
    tenant_id: LOCAL_TENANT,
    is_tenant_admin: isOwner(user.permissions),
    role: {
      slug: user.roleId,
      name: user.roleName,
      permissions: effectivePermissions(user.permissions).map((name) => ({ name })),
    },
    branches: [{ ...localBranch(store), is_main: true }],
    tenant: {
      city: '',
      ...Object.fromEntries(profile),
      name: store?.businessName ?? '',
      preferences: tenant?.preferences ?? {},
      vat_enabled: store?.vatEnabled ?? true,
      vat_registered: store?.vatRegistered ?? false,
    },
    modules: { ...LOCAL_MODULES },
  };
}

/** All permissions of the catalogue for an owner's "*". */
export function effectivePermissions(permissions: readonly string[]): readonly string[] {
  return isOwner(permissions) ? LOCAL_CATALOG : permissions;
}

/** The one branch of a local device. */
export function localBranch(store: StoreSettings | null): { id: string; name: string } {
  return { id: LOCAL_BRANCH_ID, name: store?.businessName || 'Main' };
}

export function splitName(name: string): { first_name: string; last_name: string } {
  const [first = '', ...rest] = name.split(' ');
  return { first_name: first, last_name: rest.join(' ') };
}
