import type { AppDb, AppDbTx } from '@/devicedb/AppDb';
import { setKv } from '@/devicedb/kv';
import { isOwner } from '@/rules/permissions';

import { BackupError } from './BackupError';
import { LAST_BACKUP_KV, listDataTables, REPLACED_KV } from './dataTables';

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
    for (const table of tables) {
      if (table === 'kv') await tx.run('DELETE FROM kv WHERE key <> ?', [LAST_BACKUP_KV]);
      else await tx.run(`DELETE FROM ${table}`);
    }
    await tx.run('DELETE FROM role_permissions WHERE role_id IN (SELECT id FROM roles WHERE is_system = 0)');
    await tx.run('DELETE FROM roles WHERE is_system = 0');
    await tx.run("DELETE FROM payment_methods WHERE is_system = 0 AND id <> 'pm_gcash'");
    await tx.run("DELETE FROM price_levels WHERE id NOT IN ('pl_retail', 'pl_wholesale')");
    await ensureSellable(tx);
    await setKv(tx, REPLACED_KV, 'erase');
  });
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
