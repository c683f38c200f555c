import { parseJsonObject, type JsonObject } from '@/rules/jsonObject';

import type { AppDbTx } from './AppDb';
import { getKv, setKv } from './kv';

export const STORE_SETTINGS_KV = 'store_settings';

/** The store's own profile. An empty business name means that the store is not set up yet. */
export interface StoreSettings {
  businessName: string;
  ownerName: string | null;
  address: string | null;
  tin: string | null;
  /** Prices hold VAT. */
  vatEnabled: boolean;
  /** Printed beside the TIN on documents. */
  vatRegistered: boolean;
  contactNumber: string | null;
  showReceiptHeader: boolean;
  footerNote: string | null;
}

const DEFAULTS: StoreSettings = {
  businessName: '',
  ownerName: null,
  address: null,
  tin: null,
  vatEnabled: true,
  vatRegistered: false,
  contactNumber: null,
  showReceiptHeader: true,
  footerNote: null,
};

export async function getStoreSettings(db: AppDbTx): Promise<StoreSettings | null> {
  const stored = parseJsonObject(await getKv(db, STORE_SETTINGS_KV));
  return stored && readStoreSettings(stored);
}

/** Whether prices include VAT. If they don't, every line is sold at a rate of 0. */
export async function chargesVat(db: AppDbTx): Promise<boolean> {
  return ((await getStoreSettings(db)) ?? DEFAULTS).vatEnabled;
}

export async function saveStoreSettings(
  db: AppDbTx,
  settings: Partial<StoreSettings> & Pick<StoreSettings, 'businessName'>,
): Promise<void> {
  const complete = { ...DEFAULTS, ...settings, businessName: settings.businessName.trim() };
  await setKv(db, STORE_SETTINGS_KV, JSON.stringify(complete));
}

function readStoreSettings(stored: JsonObject): StoreSettings {
  return {
    ...stored,
    businessName: text(stored.businessName) ?? DEFAULTS.businessName,
    ownerName: text(stored.ownerName),
    address: text(stored.address),
    tin: text(stored.tin),
    vatEnabled: flag(stored.vatEnabled, DEFAULTS.vatEnabled),
    vatRegistered: flag(stored.vatRegistered, DEFAULTS.vatRegistered),
    contactNumber: text(stored.contactNumber),
    showReceiptHeader: flag(stored.showReceiptHeader, DEFAULTS.showReceiptHeader),
    footerNote: text(stored.footerNote),
  };
}

function text(value: unknown): string | null {
  return typeof value === 'string' ? value : null;
}

function flag(value: unknown, fallback: boolean): boolean {
  return typeof value === 'boolean' ? value : fallback;
}
