import type { StoreSettings } from '@/devicedb/storeSettings';

export type StoreForm = Pick<StoreSettings, 'businessName' | 'vatEnabled' | 'vatRegistered' | 'showReceiptHeader'> &
  Record<'ownerName' | 'address' | 'contactNumber', string>;

export function startStoreForm(initial: StoreSettings | null, defaultOwner: string): StoreForm {
  return {
    businessName: initial?.businessName ?? '',
    ownerName: initial?.ownerName || defaultOwner,
    address: initial?.address ?? '',
    contactNumber: initial?.contactNumber ?? '',
    vatEnabled: initial?.vatEnabled ?? false,
    vatRegistered: initial?.vatRegistered ?? false,
    showReceiptHeader: initial?.showReceiptHeader ?? true,
  };
}

/** What the form has no field for stays as it was. */
export function readStoreForm(form: StoreForm, initial: StoreSettings | null): StoreSettings {
  return {
    businessName: form.businessName.trim(),
    ownerName: form.ownerName.trim() || null,
    address: form.address.trim() || null,
    tin: initial?.tin ?? null,
    vatEnabled: form.vatEnabled,
    vatRegistered: form.vatEnabled && form.vatRegistered,
    contactNumber: form.contactNumber.trim() || null,
    showReceiptHeader: form.showReceiptHeader,
    footerNote: initial?.footerNote ?? null,
  };
}
