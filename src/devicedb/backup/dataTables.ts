import type { AppDbTx } from '@/devicedb/AppDb';

export const LAST_BACKUP_KV = 'last_backup_at';

/** The mark that tells the next start whether the data was restored or erased. */
export const REPLACED_KV = 'data_replaced';

/** The hash of the code that lets an owner in who has forgotten their PIN. */
export const OWNER_RECOVERY_KV = 'owner_recovery';

/** Belongs to the device, not to the business: it is neither exported nor replaced. */
export const DEVICE_KV_KEYS: readonly string[] = ['app_mode', LAST_BACKUP_KV, REPLACED_KV];

/** All tables with business data, each after the tables that it refers to. */
export async function listDataTables(db: AppDbTx): Promise<string[]> {
  const links = await db.all<{ name: string; parent: string | null }>(
    `SELECT tables.name, links."table" AS parent
    FROM sqlite_schema tables LEFT JOIN pragma_foreign_key_list(tables.name) links
    WHERE type = 'table' AND tables.name NOT LIKE 'sqlite_%' AND tables.name <> 'schema_migrations'
    ORDER BY tables.name, links.id, links.seq`,
  );
  const parentsOf = new Map<string, string[]>();
  for (const { name, parent } of links) {
    const parents = parentsOf.get(name) ?? [];
    parentsOf.set(name, parent === null ? parents : [...parents, parent]);
  }
  const listed = new Set<string>();
  const path = new Set<string>();
  const visit = (name: string) => {
    const parents = parentsOf.get(name);
    if (!parents || listed.has(name) || path.has(name)) return;
    path.add(name);
    parents.forEach(visit);
    path.delete(name);
    listed.add(name);
  };
  [...parentsOf.keys()].forEach(visit);
  return [...listed];
}

export async function getSchemaVersion(db: AppDbTx): Promise<number> {
  const [row] = await db.all<{ version: number | null }>('SELECT max(version) AS version FROM schema_migrations');
  return row?.version ?? 0;
}

/** Without a condition, a table is emptied at once instead of row by row. */
export async function emptyTable(tx: AppDbTx, table: string): Promise<void> {
  await tx.run(table === 'kv' ? `DELETE FROM kv WHERE ${businessRows(table)}` : `DELETE FROM ${table}`);
}

/** The condition that leaves out what belongs to the device. */
export function businessRows(table: string): string {
  const keys = DEVICE_KV_KEYS.map((key) => `'${key}'`).join(', ');
  return table === 'kv' ? `key NOT IN (${keys})` : 'TRUE';
}
