import type { TenantPreferences } from '@/rules/displayPrefs';
import type { Untrusted } from '@/rules/wire';

import type { ShopProfile } from './TenantRecord';

/** The signed-in user as a sign-in reply contains it. Local mode builds the same record from the unlocked user. */
export interface AuthUser {
  id: string | number;
  first_name: string;
  last_name: string;
  email: string;
  secret_method?: 'pin' | 'password';
  tenant_id?: string;
  is_tenant_admin: boolean;
  role: { slug?: string; name?: string; permissions: { name: string }[] } | null;
  branches: { id: string; name: string; is_main: boolean }[];
  tenant: AuthTenant;
  /** A missing switch counts as on. */
  modules: Record<string, boolean>;
}

/** The workspace in the reply to a sign-in, which may leave out anything but the name. */
export interface AuthTenant extends Omit<Untrusted<ShopProfile>, 'name'> {
  name: string;
  preferences?: TenantPreferences;
}
