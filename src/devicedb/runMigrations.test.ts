import { afterEach, beforeEach, expect, test } from 'vitest';

import { memoryFiles } from '@/platform/database/memoryFiles';
import { sqlEngine } from '@/platform/database/sqlEngine';

import { allMigrations } from './migrations/allMigrations';
import { queuedDb, type OwnedDb } from './queuedDb';
import { runMigrations } from './runMigrations';

let db: OwnedDb;

beforeEach(async () => {
  db = queuedDb(await sqlEngine.open('migrations.db', null));
});
afterEach(async () => {
  await db.close();
  memoryFiles.delete('migrations.db');
});

const create = (version: number) => ({ version, name: `table_${version}`, sql: `CREATE TABLE t${version} (id TEXT);` });

test('applies what is not recorded, lowest version first, even below the highest recorded one', async () => {
  expect(await runMigrations(db, [create(5)])).toBe(1);
  const uses3 = { version: 6, name: 'uses_3', sql: 'ALTER TABLE t3 ADD COLUMN name TEXT; INSERT INTO t5 VALUES (1)' };
  expect(await runMigrations(db, [uses3, create(5), create(3)])).toBe(2);
  expect(await recorded()).toEqual([3, 5, 6]);
  expect(await runMigrations(db, [create(3), create(5), uses3])).toBe(0);
});

test('a failed migration leaves nothing of itself, and the next start resumes there', async () => {
  const broken = { version: 2, name: 'broken', sql: 'CREATE TABLE half (id TEXT); INSERT INTO nowhere VALUES (1)' };
  await expect(runMigrations(db, [create(1), broken, create(3)])).rejects.toThrow('no such table: nowhere');
  expect(await recorded()).toEqual([1]);
  expect(await runMigrations(db, [create(1), { ...broken, sql: 'CREATE TABLE half (id TEXT)' }, create(3)])).toBe(2);
});

test('a database of a newer version is refused and left as it is', async () => {
  await runMigrations(db, [create(99)]);
  const before = await db.all('SELECT * FROM sqlite_schema');
  await expect(runMigrations(db)).rejects.toThrow(
    `The data on this device was saved by a newer app version (schema 99 > ${allMigrations.length}). Update the app first.`,
  );
  expect(await db.all('SELECT * FROM sqlite_schema')).toEqual(before);
});

async function recorded() {
  const rows = await db.all<{ version: number }>('SELECT version FROM schema_migrations ORDER BY version');
  return rows.map(({ version }) => version);
}
