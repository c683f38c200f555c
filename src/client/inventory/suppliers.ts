import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import { saverOf } from '@/client/http/putChanges';
import { recordOf } from '@/client/http/recordOf';
import type { SupplierRecord } from '@/rules/records/SupplierRecord';
import { num, pageOf, record, str, text, withBlanks, type Page } from '@/rules/wire';

export interface SupplierRow {
  id: string;
  name: string;
  contactPerson: string | null;
  phone: string | null;
  email: string | null;
  tin: string | null;
  address: string | null;
  notes: string | null;
  /** Others are left out where a supplier is chosen. */
  isActive: boolean;
  /** How many receipts name it. */
  receipts: number;
}

/** A supplier as its form holds it. */
export interface SupplierDraft {
  /** Undefined for a new supplier. */
  id?: string;
  name: string;
  contactPerson: string;
  phone: string;
  email: string;
  tin: string;
  address: string;
  notes: string;
  isActive: boolean;
}

export const NEW_SUPPLIER: SupplierDraft = {
  name: '',
  contactPerson: '',
  phone: '',
  email: '',
  tin: '',
  address: '',
  notes: '',
  isActive: true,
};

export async function fetchSupplierList(page: number, search: string): Promise<Page<SupplierRow>> {
  const params = { per_page: 25, page, search: search || undefined };
  const { data: reply } = await api.get<unknown>(EP.INVENTORY.SUPPLIERS, { params });
  return pageOf(reply, mapSupplier);
}

export async function fetchSupplier(id: string): Promise<SupplierRow> {
  const { data: reply } = await api.get<unknown>(EP.INVENTORY.SUPPLIER(id));
  return mapSupplier(recordOf(reply));
}

export const saveSupplier = saverOf(EP.INVENTORY.SUPPLIERS, EP.INVENTORY.SUPPLIER, supplierBody, {
  read: async ({ id = '' }) => supplierDraft(await fetchSupplier(id)),
});

export async function deleteSupplier(id: string): Promise<void> {
  await api.delete(EP.INVENTORY.SUPPLIER(id));
}

export function mapSupplier(wire: unknown): SupplierRow {
  const supplier = record<SupplierRecord>(wire);
  return {
    id: text(supplier.id),
    name: str(supplier.name) ?? 'Supplier',
    contactPerson: str(supplier.contact_person),
    phone: str(supplier.phone),
    email: str(supplier.email),
    tin: str(supplier.tin),
    address: str(supplier.address),
    notes: str(supplier.notes),
    isActive: supplier.is_active !== false && supplier.is_active !== 0,
    receipts: num(supplier.goods_receipts_count),
  };
}

export function supplierDraft(row: SupplierRow): SupplierDraft {
  return withBlanks(row);
}

/** An emptied field is cleared. */
export function supplierBody(draft: SupplierDraft): Omit<SupplierRecord, 'id' | 'goods_receipts_count'> {
  return {
    name: draft.name.trim(),
    contact_person: draft.contactPerson.trim() || null,
    phone: draft.phone.trim() || null,
    email: draft.email.trim() || null,
    tin: draft.tin.trim() || null,
    address: draft.address.trim() || null,
    notes: draft.notes.trim() || null,
    is_active: draft.isActive,
  };
}
