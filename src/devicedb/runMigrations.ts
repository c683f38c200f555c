import type { AppDb } from './AppDb';
import { allMigrations } from './migrations/allMigrations';
import type { Migration } from './migrations/Migration';

/** Applies what is not recorded yet, lowest version first, and answers how many that were. */
export async function runMigrations(db: AppDb, migrations: readonly Migration[] = allMigrations): Promise<number> {
  await db.exec(
    'CREATE TABLE IF NOT EXISTS schema_migrations (version INTEGER PRIMARY KEY, name TEXT NOT NULL, applied_at TEXT NOT NULL)',
  );
  const recorded = await db.all<{ version: number }>('SELECT version FROM schema_migrations');
  const applied = new Set(recorded.map(({ version }) => version));
  const pending = migrations.filter(({ version }) => !applied.has(version)).sort((a, b) => a.version - b.version);
  if (pending.length === 0) return 0;
  try {
    // Each commit waits for the disk, and each call for the app, which is busy starting.
    await apply(db, pending);
  } catch {
    // Those before the one that fails are kept.
    for (const migration of pending) await apply(db, [migration]);
  }
  return pending.length;
}

/** A script needs `exec`, which a transaction's body does not have. */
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
