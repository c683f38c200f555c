import type { AppDb } from './AppDb';
import { allMigrations } from './migrations/allMigrations';
import type { Migration } from './migrations/Migration';

/** The versions that have been applied; null in a new database. */
export async function listApplied(db: AppDb): Promise<number[] | null> {
  return readVersions(db).catch((error: unknown) => {
    if (String(error).includes('no such table')) return null;
    throw error;
  });
}

/** Applies the missing migrations, lowest version first, and returns how many there were. */
export async function runMigrations(db: AppDb, migrations: readonly Migration[] = allMigrations): Promise<number> {
  const applied = new Set((await listApplied(db)) ?? (await startRecord(db)));
  refuseNewer(Math.max(0, ...applied));
  const pending = migrations.filter(({ version }) => !applied.has(version)).sort((a, b) => a.version - b.version);
  if (pending.length === 0) return 0;
  try {
    // Each commit waits for the disk, and each call for the app, which is busy starting.
    await apply(db, pending);
  } catch {
    // The migrations before the one that fails are kept.
    for (const migration of pending) await apply(db, [migration]);
  }
  return pending.length;
}

/** An older version of the app would misread the tables, and write wrong data into them. */
function refuseNewer(found: number): void {
  const known = Math.max(...allMigrations.map(({ version }) => version));
  if (found <= known) return;
  const versions = `schema ${found} > ${known}`;
  throw new Error(`The data on this device was saved by a newer app version (${versions}). Update the app first.`);
}

async function startRecord(db: AppDb): Promise<number[]> {
  await db.exec(
    'CREATE TABLE IF NOT EXISTS schema_migrations (version INTEGER PRIMARY KEY, name TEXT NOT NULL, applied_at TEXT NOT NULL)',
  );
  return readVersions(db);
}

async function readVersions(db: AppDb): Promise<number[]> {
  const rows = await db.all<{ version: number }>('SELECT version FROM schema_migrations');
  return rows.map(({ version }) => version);
}

/** A script needs `exec`, which the body of a transaction doesn't have. */
async function apply(db: AppDb, migrations: readonly Migration[]): Promise<void> {
  try {
    await db.exec(['BEGIN', ...migrations.map(({ sql }) => sql.trim().replace(/;$/, ''))].join(';\n'));
    const now = new Date().toISOString();
    await db.run(
      `INSERT INTO schema_migrations (version, name, applied_at) VALUES ${migrations.map(() => '(?, ?, ?)').join(', ')}`,
      migrations.flatMap(({ version, name }) => [version, name, now]),
    );
    await db.exec('COMMIT');
  } catch (error) {
    await db.exec('ROLLBACK').catch(() => {});
    throw error;
  }
}
