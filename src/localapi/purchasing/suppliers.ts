import type { AppDbTx } from '@/devicedb/AppDb';
import { insertRow, saveRow } from '@/devicedb/rows';
import { isNameTaken, namesakes } from '@/localapi/core/namesakes';
import { invalid } from '@/localapi/core/replies';
import { newId } from '@/rules/newId';
import type { SupplierRecord } from '@/rules/records/SupplierRecord';

export type Supplier = Omit<SupplierRecord, 'id' | 'goods_receipts_count'>;

/** Returns the new supplier's id. */
export async function createSupplierTx(tx: AppDbTx, supplier: Supplier, id = newId()): Promise<string> {
  await assertFreeName(tx, supplier.name, id);
  await insertRow(tx, 'suppliers', { id, ...columns(supplier), created_at: new Date().toISOString() });
  return id;
}

export async function updateSupplierTx(tx: AppDbTx, id: string, supplier: Supplier): Promise<void> {
  await assertFreeName(tx, supplier.name, id);
  await saveRow(tx, 'suppliers', id, columns(supplier));
}

/** The supplier with this name, active or not, or a new one. */
export async function ensureSupplierTx(tx: AppDbTx, name: string): Promise<string> {
  const [known] = namesakes(await listNames(tx), name);
  const details = { contact_person: null, phone: null, email: null, tin: null, address: null, notes: null };
  return known?.id ?? createSupplierTx(tx, { name, ...details, is_active: true });
}

async function assertFreeName(tx: AppDbTx, name: string, id: string): Promise<void> {
  if (isNameTaken(await listNames(tx), name, id)) invalid('name', 'A supplier with this name already exists.');
}

function listNames(tx: AppDbTx): Promise<{ id: string; name: string }[]> {
  return tx.all('SELECT id, name FROM suppliers');
}

function columns(supplier: Supplier) {
  return { ...supplier, is_active: Number(supplier.is_active) };
}
