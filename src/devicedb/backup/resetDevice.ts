import type { AppDb, AppDbTx } from '@/devicedb/AppDb';
import { setKv } from '@/devicedb/kv';
import { FIRST_PAYMENT_METHODS } from '@/devicedb/migrations/v05_pricing_depth';
import { FIRST_RIGHTS } from '@/devicedb/migrations/v08_online_permission_catalog';
import { isOwner } from '@/rules/permissions';

import { BackupError } from './BackupError';
import { listDataTables, REPLACED_KV } from './dataTables';

/** Rows that every new device has are kept; those that a shop has added are deleted. */
const REFERENCE_TABLES = new Set([
  'roles',
  'role_permissions',
  'units',
  'price_levels',
  'payment_methods',
  'expense_categories',
  'discount_types',
]);

/** Erases the business from the device. The next start asks how the device will be used. */
export async function resetDevice(db: AppDb, user: { permissions: readonly string[] }): Promise<void> {
  if (!isOwner(user.permissions)) throw new BackupError('Only the owner can reset this device.');
  await db.replaceData(async (tx) => {
    const tables = (await listDataTables(tx)).filter((table) => !REFERENCE_TABLES.has(table));
    for (const table of tables) await tx.run(`DELETE FROM ${table}`);
    await tx.run('DELETE FROM role_permissions WHERE role_id IN (SELECT id FROM roles WHERE is_system = 0)');
    await tx.run('DELETE FROM roles WHERE is_system = 0');
    await tx.run("DELETE FROM price_levels WHERE id NOT IN ('pl_retail', 'pl_wholesale')");
    await forgetChanges(tx);
    await ensureSellable(tx);
    await setKv(tx, REPLACED_KV, 'erase');
  });
}

/** A new shop has the first rights, no markups, and the first payment methods under their first names. */
async function forgetChanges(tx: AppDbTx): Promise<void> {
  for (const statement of FIRST_RIGHTS) await tx.run(statement);
  await tx.run('UPDATE price_levels SET markup_percent = NULL');
  const first = `WITH first (id, name, type, sort_order, is_system) AS (VALUES ${FIRST_PAYMENT_METHODS})`;
  await tx.run(`${first} DELETE FROM payment_methods WHERE id NOT IN (SELECT id FROM first)`);
  // Each name exists only once, and two may have been exchanged.
  await tx.run('UPDATE payment_methods SET name = hex(randomblob(16))');
  await tx.run(
    `${first} UPDATE payment_methods
    SET (name, type) = (SELECT name, type FROM first WHERE first.id = payment_methods.id)`,
  );
}

/**
 * Restores what the next shop needs for selling, whatever the last one had changed: a default price level, and cash.
 */
async function ensureSellable(tx: AppDbTx): Promise<void> {
  await tx.run(
    `INSERT INTO price_levels (id, name) SELECT 'pl_retail', 'Retail' WHERE NOT EXISTS (SELECT 1 FROM price_levels)`,
  );
  await tx.run(
    `UPDATE price_levels SET is_default = 1, is_active = 1
    WHERE id = (SELECT id FROM price_levels ORDER BY is_default DESC, id LIMIT 1)`,
  );
  await tx.run("UPDATE payment_methods SET type = 'cash', is_active = 1 WHERE id = 'pm_cash'");
}
