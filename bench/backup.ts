/*
 * Measures export and restore of a shop with 15,000 and then 150,000 sales, each as time beside a
 * floor of plain SQL and as peak memory. The export writes a JSON file into a temporary folder,
 * and both the restore and its floor read that same file back, so the export has to come first.
 * Every piece written or read passes through a sampler that collects garbage and notes the heap,
 * and the time this takes is subtracted from the result.
 */
import { closeSync, createReadStream, mkdtempSync, openSync, rmSync, writeSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';

import type { AppDb } from '@/devicedb/AppDb';
import { listDataTables } from '@/devicedb/backup/dataTables';
import { exportData } from '@/devicedb/backup/exportData';
import { importData } from '@/devicedb/backup/importData';
import { parseBackup, readRows, type BackupSource } from '@/devicedb/backup/readBackup';
import { openAppDb } from '@/devicedb/openAppDb';
import { memoryFiles } from '@/platform/database/memoryFiles';
import type { SqlValue } from '@/platform/database/driver';

import { fillShop } from './tools/fillShop';
import { printRow } from './tools/measure';

setFlagsFromString('--expose-gc');
/**
 * The flag only affects contexts created after it is set, so gc is taken from a new one and not
 * from the global object.
 */
const collect = runInNewContext('gc') as () => void;

const FILE = 'filled.db';
const OWNER = { permissions: ['*'] };
const ROWS = 1000;
const folder = mkdtempSync(join(tmpdir(), 'backup-'));
const path = join(folder, 'backup.json');
const source: BackupSource = {
  async *read() {
    // Pieces of 64 KiB. With the encoding set, the stream keeps a character whole when its bytes
    // fall into two pieces.
    for await (const piece of createReadStream(path, { encoding: 'utf8', highWaterMark: 1 << 16 })) {
      look();
      yield String(piece);
    }
  },
};

/** The peak memory use in MB, sampled now and then, and how long the sampling took. */
let held = { most: 0, looks: 0, time: 0 };
function look() {
  held.looks += 1;
  // Collecting is slow, so only every 500th call does it. For reading that is once in about 33 MB
  // of file, and work with fewer than 500 calls reports 0 MB.
  if (held.looks % 500 > 0) return;
  const start = performance.now();
  // Without this the figure would include garbage and not just what is still held.
  collect();
  held.most = Math.max(held.most, process.memoryUsage().heapUsed / 1e6);
  held.time += performance.now() - start;
}

async function show(name: string, floor: number, work: () => Promise<unknown>) {
  // The sampler also runs while a floor reads the file, so its sums start again here.
  held = { most: 0, looks: 0, time: 0 };
  const time = await timed(work);
  printRow(name, time - held.time, floor);
  console.log(`  holds at most ${held.most.toFixed(0)} MB beside the database`);
}

async function timed(work: () => Promise<unknown>): Promise<number> {
  const start = performance.now();
  await work();
  return performance.now() - start;
}

async function toFile(db: AppDb) {
  const file = openSync(path, 'w');
  await exportData(db, OWNER, async (text) => {
    look();
    // Written synchronously, so no text waits in memory for the disk and adds to the measured
    // peak.
    writeSync(file, text);
  });
  closeSync(file);
}

/** Reads all rows and turns them into JSON. */
async function readAll(db: AppDb) {
  for (const table of await listDataTables(db)) {
    const [end] = await db.all<{ last: number }>(`SELECT max(rowid) AS last FROM ${table}`);
    // Goes by ranges of rowid: with a last rowid of 2500 it reads 1 to 1000, 1001 to 2000 and 2001
    // to 3000. The maximum of an empty table is null, which becomes 0 and reads nothing.
    for (let after = 0; after < (end?.last ?? 0); after += ROWS) {
      const rows = await db.all(`SELECT * FROM ${table} WHERE rowid > ? AND rowid <= ?`, [after, after + ROWS]);
      JSON.stringify(rows);
    }
  }
}

/** Deletes and inserts the same rows, indexes last. Preparing them isn't measured. */
async function replaceAll(db: AppDb): Promise<number> {
  let time = 0;
  let end = 0;
  const file = await parseBackup(source);
  // SQLite ignores a change of foreign_keys inside a transaction, so it comes before. Without the
  // checks the tables can be emptied and filled in any order. The negative cache size is in KiB,
  // about 64 MB.
  await db.exec('PRAGMA foreign_keys = OFF; PRAGMA cache_size = -64000');
  await db.transaction(async (tx) => {
    const run = async (sql: string, values?: SqlValue[]) => {
      time += await timed(() => tx.run(sql, values));
    };
    // Read before anything is dropped, since the statements are needed to create the indexes
    // again. Those without SQL belong to UNIQUE and PRIMARY KEY constraints and can't be dropped.
    const indexes = await tx.all<{ name: string; sql: string }>(
      "SELECT name, sql FROM sqlite_schema WHERE type = 'index' AND sql IS NOT NULL",
    );
    for (const { name } of indexes) await run(`DROP INDEX ${name}`);
    for (const table of await listDataTables(tx)) await run(`DELETE FROM ${table}`);
    await readRows(file, async (table, rows) => {
      const columns = Object.keys(rows[0] ?? {});
      const row = `(${columns.map(() => '?').join(', ')})`;
      // At most 4000 values go into one statement: 12 columns give 333 rows, or 3996 values.
      // Columns are taken from the first row, so the others must have the same keys in the same
      // order.
      const many = Math.floor(4000 / columns.length);
      for (let at = 0; at < rows.length; at += many) {
        const part = rows.slice(at, at + many);
        const values = part.flatMap((entry) => Object.values(entry) as SqlValue[]);
        await run(`INSERT INTO ${table} (${columns.join(', ')}) VALUES ${part.map(() => row).join(', ')}`, values);
      }
    });
    for (const { sql } of indexes) await run(sql);
    // The last step inside the transaction, so that the time from here until it has returned,
    // which is the commit, can be added to the sum.
    end = performance.now();
  });
  return time + performance.now() - end;
}

for (const sales of [15_000, 150_000]) {
  const { db } = await fillShop({ products: 10_000, sales, orders: sales / 10 });
  const label = `${sales.toLocaleString('en')} sales`;
  const reading = await timed(() => readAll(db));
  await show(`export, ${label}`, reading, () => toFile(db));

  // Reads the file that the export has just written, so it can't run earlier.
  const replacing = await replaceAll(db);
  const target = await openAppDb(FILE);
  const file = await parseBackup(source);
  await show(`restore, ${label}`, replacing, () => importData(target, file, OWNER));
  await target.close();
  // The next round opens the same name and must not find these rows.
  memoryFiles.delete(FILE);
}
rmSync(folder, { recursive: true });
