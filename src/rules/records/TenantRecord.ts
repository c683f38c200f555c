import type { TenantPreferences } from '@/rules/displayPrefs';

/** Who the shop is. */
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
  /** Prices hold VAT. */
  vat_enabled: boolean;
  vat_registered: boolean;
  logo_url: string | null;
  has_preprinted_invoice: boolean;
  owner_email: string;
}

/** The workspace as its settings hold it. */
export interface TenantRecord extends ShopProfile {
  preferences: TenantPreferences;
}
