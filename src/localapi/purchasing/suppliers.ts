import type { AppDbTx } from '@/devicedb/AppDb';
import { invalid } from '@/localapi/core/replies';
import { newId } from '@/rules/newId';
import type { SupplierRecord } from '@/rules/SupplierRecord';

export type Supplier = Omit<SupplierRecord, 'goods_receipts_count'>;

/** Creates the supplier or changes it. */
export async function saveSupplierTx(tx: AppDbTx, supplier: Supplier): Promise<void> {
  const namesakes = await tx.all('SELECT 1 FROM suppliers WHERE name = ? COLLATE NOCASE AND id <> ?', [
    supplier.name,
    supplier.id,
  ]);
  if (namesakes.length > 0) invalid('name', 'A supplier with this name already exists.');
  await tx.run(
    `INSERT INTO suppliers (id, name, contact_person, phone, email, tin, address, notes, is_active, created_at)
    VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?)
    ON CONFLICT (id) DO UPDATE SET
      name = excluded.name, contact_person = excluded.contact_person, phone = excluded.phone, email = excluded.email,
      tin = excluded.tin, address = excluded.address, notes = excluded.notes, is_active = excluded.is_active`,
    [
      supplier.id,
      supplier.name,
      supplier.contact_person,
      supplier.phone,
      supplier.email,
      supplier.tin,
      supplier.address,
      supplier.notes,
      Number(supplier.is_active),
      new Date().toISOString(),
    ],
  );
}

/** The supplier of this name, active or not; a new one where there is none. */
export async function ensureSupplierTx(tx: AppDbTx, name: string): Promise<string> {
  const [known] = await tx.all<{ id: string }>('SELECT id FROM suppliers WHERE name = ? COLLATE NOCASE', [name]);
  if (known) return known.id;
  const id = newId();
  const details = { contact_person: null, phone: null, email: null, tin: null, address: null, notes: null };
  await saveSupplierTx(tx, { id, name, ...details, is_active: true });
  return id;
}
