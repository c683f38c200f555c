import type { TenantPreferences } from '@/rules/displayPrefs';

/** The name, address and registrations of the shop. */
export interface ShopProfile {
  name: string;
  tagline: string;
  email: string;
  phone: string;
  website: string;
  address: string;
  city: string;
  province: string;
  postal_code: string;
  country: string;
  tin: string;
  fda_license_no: string;
  business_permit_no: string;
  /** Whether prices include VAT. */
  vat_enabled: boolean;
  vat_registered: boolean;
  logo_url: string | null;
  has_preprinted_invoice: boolean;
  owner_email: string;
}

/** The whole settings of a workspace. */
export interface TenantRecord extends ShopProfile {
  preferences: TenantPreferences;
}
