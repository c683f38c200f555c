/*
 * Measures what the app's database layer adds to the encrypted connection, first for opening and
 * migrating a new database and then for a transaction of 60 inserts. Each floor runs the same SQL
 * directly on such a connection.
 */
import { allMigrations } from '@/devicedb/migrations/allMigrations';
import { openAppDb } from '@/devicedb/openAppDb';
import { openEncryptedDb } from '@/devicedb/openEncryptedDb';
import { runMigrations } from '@/devicedb/runMigrations';
import { memoryFiles } from '@/platform/database/memoryFiles';

import { measure } from './tools/measure';

/**
 * The floor sends all migrations as one text, so they need a semicolon between them.
 */
const schema = allMigrations.map(({ sql }) => sql).join(';\n');

await measure('open and migrate a fresh database', {
  async work() {
    const db = await openAppDb('fresh.db');
    await runMigrations(db);
    await db.close();
    // Each run has to begin without a file, or there would be nothing left to migrate. This
    // removes all files in memory, so the databases for the second measurement are opened only
    // afterwards.
    memoryFiles.clear();
  },
  async floor() {
    const connection = await openEncryptedDb('fresh.db');
    await connection.exec(`PRAGMA journal_mode = WAL; BEGIN; ${schema}; COMMIT`);
    await connection.close();
    memoryFiles.clear();
  },
});

const NOTES = 'CREATE TABLE notes (id INTEGER PRIMARY KEY, text TEXT NOT NULL, amount REAL)';
const INSERT = 'INSERT INTO notes (text, amount) VALUES (?, ?)';
const db = await openAppDb('sales.db');
await db.exec(NOTES);
const bare = await openEncryptedDb('bare.db');
await bare.exec(`PRAGMA journal_mode = WAL; ${NOTES}`);

await measure('one transaction of 60 statements', {
  runs: 200,
  work: () =>
    db.transaction(async (tx) => {
      for (let item = 0; item < 60; item += 1) await tx.run(INSERT, [`item ${item}`, item * 1.5]);
    }),
  async floor() {
    await bare.run('BEGIN');
    for (let item = 0; item < 60; item += 1) await bare.run(INSERT, [`item ${item}`, item * 1.5]);
    await bare.run('COMMIT');
  },
});
