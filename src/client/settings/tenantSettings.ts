import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import { ENV } from '@/client/http/env';
import { recordOf } from '@/client/http/recordOf';
import { isObject, type JsonObject } from '@/rules/jsonObject';
import { bool, num } from '@/rules/wire';

/** The workspace's profile and preferences as the settings pages edit them. */
export interface TenantSettings {
  name: string;
  tagline: string;
  email: string;
  phone: string;
  website: string;
  address: string;
  city: string;
  province: string;
  postalCode: string;
  country: string;
  tin: string;
  fdaLicenseNo: string;
  businessPermitNo: string;
  logoUrl: string | null;
  /** The server decides who has the pre-printed invoice form. */
  hasPreprintedInvoice: boolean;
  prefs: TenantPrefsForm;
}

/** Numbers are texts, so that a form can hold whatever is typed. */
export interface TenantPrefsForm {
  timezone: string;
  currency: string;
  dateFormat: string;
  lowStockDays: string;
  expiryDays: string;
  allowLowStock: boolean;
  posPriceLevelId: string;
  orderPriceLevelId: string;
  docShowHeader: boolean;
  headerSource: 'company' | 'branch';
  showBranchContact: boolean;
  showBirNotice: boolean;
  docFooter: string;
  receiptShowHeader: boolean;
  receiptFooter: string;
  preprintEnabled: boolean;
  vatInclusive: boolean;
  offsetX: string;
  offsetY: string;
}

export async function fetchTenant(): Promise<TenantSettings> {
  const { data } = await api.get<unknown>(EP.SETTINGS.TENANT);
  return mapTenant(recordOf(data));
}

export function mapTenant(record: JsonObject): TenantSettings {
  return {
    name: text(record.name),
    tagline: text(record.tagline),
    email: text(record.email),
    phone: text(record.phone),
    website: text(record.website),
    address: text(record.address),
    city: text(record.city),
    province: text(record.province),
    postalCode: text(record.postal_code),
    country: text(record.country) || 'Philippines',
    tin: text(record.tin),
    fdaLicenseNo: text(record.fda_license_no),
    businessPermitNo: text(record.business_permit_no),
    logoUrl: storageUrl(text(record.logo_url)) || null,
    hasPreprintedInvoice: bool(record.has_preprinted_invoice, false),
    prefs: mapPrefs(isObject(record.preferences) ? record.preferences : {}),
  };
}

export function mapPrefs(stored: JsonObject): TenantPrefsForm {
  return {
    timezone: text(stored.timezone) || 'Asia/Manila',
    currency: text(stored.currency) || 'PHP',
    dateFormat: text(stored.date_format) || 'MM/DD/YYYY',
    lowStockDays: typed(stored.low_stock_alert_days, '7'),
    expiryDays: typed(stored.expiry_alert_days, '30'),
    allowLowStock: bool(stored.allow_low_stock_ordering, false),
    posPriceLevelId: text(stored.pos_default_price_level_id),
    orderPriceLevelId: text(stored.order_default_price_level_id),
    docShowHeader: bool(stored.document_show_header, true),
    headerSource: stored.print_header_source === 'company' ? 'company' : 'branch',
    showBranchContact: bool(stored.print_show_branch_contact, false),
    showBirNotice: bool(stored.document_show_bir_notice, true),
    docFooter: text(stored.document_footer ?? 'Thank you for your business.'),
    receiptShowHeader: bool(stored.receipt_show_header, true),
    receiptFooter: text(stored.receipt_footer ?? 'Thank you! Come again.'),
    preprintEnabled: bool(stored.invoice_preprint_enabled, false),
    vatInclusive: bool(stored.invoice_preprint_vat_inclusive, false),
    offsetX: String(num(stored.invoice_preprint_offset_x)),
    offsetY: String(num(stored.invoice_preprint_offset_y)),
  };
}

function text(value: unknown): string {
  return typeof value === 'string' ? value : '';
}

function typed(value: unknown, fallback: string): string {
  return typeof value === 'number' || typeof value === 'string' ? String(value) : fallback;
}

/** A stored file is fetched from the API's host, whatever host the server names. */
function storageUrl(address: string): string {
  const path = /^https?:\/\/[^/]+(\/storage\/.*)$/i.exec(address)?.[1];
  const host = /^[a-z][a-z\d+.-]*:\/\/[^/]+/i.exec(ENV.apiBaseUrl)?.[0];
  return path !== undefined && host !== undefined ? host + path : address;
}
