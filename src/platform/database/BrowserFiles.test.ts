import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import createModule from '@journeyapps/wa-sqlite/dist/mc-wa-sqlite.mjs';
import { expect, test } from 'vitest';

import { browserEngine } from './browserEngine';
import { BrowserFiles, type RawFile } from './BrowserFiles';
import type { SqlConnection } from './driver';
import { MemoryFile } from './memoryFiles';
import { unlocks } from './unlocks';
import { damagedPart } from './wholeDatabases';

const DB = 'shop.db';
const KEY = 'ab'.repeat(32);
/** Where the content of a file begins. */
const HEAD = 4096;
/** What a disk writes whole or not at all. */
const SECTOR = 512;
/** A page in the log. */
const FRAME = 4120;

const wasm = createRequire(import.meta.url).resolve('@journeyapps/wa-sqlite/dist/mc-wa-sqlite.wasm');
const sqlite = await createModule({ wasmBinary: readFileSync(wasm) });
let starts = 0;

/** As a browser's worker gets it. */
function rawOf(file: MemoryFile): RawFile {
  return {
    read(buffer, { at }) {
      const bytes = file.read(at, at + buffer.length);
      buffer.set(bytes);
      return bytes.length;
    },
    write(buffer, { at }) {
      file.write(buffer, at);
      return buffer.length;
    },
    truncate: (size) => file.truncate(size),
    getSize: () => file.size,
    flush() {},
    close() {},
  };
}

function start(disk: readonly MemoryFile[]) {
  starts += 1;
  const files = new BrowserFiles(`start ${starts}`, sqlite, DB, disk.map(rawOf));
  return { files, engine: browserEngine(sqlite, files) };
}

/** The files of a shop whose browser was killed: nearly all of it is still in the log. */
async function fillDisk(): Promise<MemoryFile[]> {
  const disk = Array.from({ length: 4 }, () => new MemoryFile());
  const db = await start(disk).engine.open(DB, KEY);
  await db.exec('PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL; CREATE TABLE notes (text TEXT)');
  for (let n = 0; n < 100; n += 1) await db.run('INSERT INTO notes VALUES (?)', [String(n).padStart(300)]);
  return disk.map((file) => file.copy());
}

/** As the app does. */
async function open(disk: readonly MemoryFile[]): Promise<SqlConnection> {
  const { engine } = start(disk);
  const db = await engine.open(DB, KEY);
  if (!(await unlocks(db)) || !(await engine.mend(DB, db))) return db;
  await db.close();
  return engine.open(DB, KEY);
}

async function countNotes(disk: readonly MemoryFile[]) {
  const db = await open(disk);
  const [row] = await db.all<{ count: number }>('SELECT count(DISTINCT text) AS count FROM notes');
  return row?.count;
}

test('wherever a few bytes of a head are damaged, its file keeps its name and every row', async () => {
  const disk = await fillDisk();
  for (const index of disk.keys()) {
    for (let at = 0; at < HEAD; at += 97) {
      const damaged = disk.map((file) => file.copy());
      damaged[index]?.write(new Uint8Array([1, 2, 3]), at);
      expect(await countNotes(damaged)).toBe(100);
    }
  }
});

test('wherever bytes of the log are damaged, every row is there, or SQLite refuses to read its page', async () => {
  const disk = await fillDisk();
  const log = disk.findIndex((file) => file.size > 10_000);
  // The last transaction may as well have been torn by a power cut.
  const end = (disk[log]?.size ?? 0) - 3 * FRAME;
  const few = new Uint8Array([1, 2, 3]);
  const block = new Uint8Array(4096);
  const places = [
    ...Array.from({ length: 60 }, (_, at) => [at, few] as const),
    ...Array.from({ length: 120 }, (_, n) => [n * 3733, few] as const),
    ...Array.from({ length: 40 }, (_, n) => [n * 3 * block.length, block] as const),
  ].filter(([at, bytes]) => at + bytes.length < end - HEAD);
  let refused = 0;
  for (const [at, bytes] of places) {
    const damaged = disk.map((file) => file.copy());
    damaged[log]?.write(bytes, HEAD + at);
    const count = await countNotes(damaged).catch((error: unknown) => {
      expect(String(error)).toMatch(/malformed|not a database/);
      refused += 1;
      return 100;
    });
    expect([at, bytes.length, count]).toEqual([at, bytes.length, 100]);
  }
  // Most pages of the log have a later one.
  expect(refused).toBeLessThan(places.length / 2);
});

test('a damaged log keeps the only transaction that it holds', async () => {
  const disk = Array.from({ length: 4 }, () => new MemoryFile());
  const db = await start(disk).engine.open(DB, KEY);
  await db.exec(`PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL; BEGIN; CREATE TABLE notes (text TEXT);
    INSERT INTO notes WITH RECURSIVE n (i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 100)
      SELECT printf('%300d', i) FROM n; COMMIT`);
  const log = disk.findIndex((file) => file.size > 10_000);
  // The salts and the sums of its pages.
  for (const at of [32 + 9, 32 + FRAME + 17]) {
    const damaged = disk.map((file) => file.copy());
    damaged[log]?.write(new Uint8Array([1, 2, 3]), HEAD + at);
    expect([at, await countNotes(damaged)]).toEqual([at, 100]);
  }
});

/** Each change writes all pages of the notes, the last ones after a checkpoint. Tells the disk after each. */
async function changeNotes(): Promise<MemoryFile[][]> {
  const disk = await fillDisk();
  const db = await start(disk).engine.open(DB, KEY);
  await db.exec('PRAGMA synchronous = FULL; ALTER TABLE notes ADD COLUMN change INTEGER');
  const disks: MemoryFile[][] = [];
  for (let change = 0; change < 6; change += 1) {
    await db.run('UPDATE notes SET change = ?', [change]);
    if (change === 2) await db.all('PRAGMA wal_checkpoint(PASSIVE)');
    disks.push(disk.map((file) => file.copy()));
  }
  return disks;
}

test('however many places of the log are damaged, old data is never mixed with new', async () => {
  const disks = await changeNotes();
  for (const [change, disk] of disks.entries()) {
    const log = disk.findIndex((file) => file.size > 100_000);
    for (let seed = 1; seed < 40; seed += 1) {
      const damaged = disk.map((file) => file.copy());
      for (const factor of [7919, 104_729, 15_485_863]) {
        damaged[log]?.write(new Uint8Array([1, 2, 3]), HEAD + ((seed * factor) % ((disk[log]?.size ?? 0) - HEAD - 3)));
      }
      const found = await open(damaged)
        .then(async (db) => db.all('SELECT DISTINCT change FROM notes'))
        .catch(String);
      if (typeof found === 'string') expect(found).toMatch(/malformed|not a database/);
      else expect([change, seed, found.length]).toEqual([change, seed, 1]);
    }
  }
});

/**
 * The sectors that a change has written: those that are safe when it is confirmed, and the last few, for which SQLite
 * doesn't wait.
 */
function sectorsWritten(before: MemoryFile, after: MemoryFile) {
  const sectors = Array.from({ length: Math.ceil(after.size / SECTOR) }, (_, index) => index * SECTOR);
  const written = sectors.filter((at) => String(before.read(at, at + SECTOR)) !== String(after.read(at, at + SECTOR)));
  const end = Math.floor((written.at(-1) ?? 0) / HEAD) * HEAD;
  return { safe: written.filter((at) => at < end), late: written.filter((at) => at >= end) };
}

test('whatever a power cut leaves of the last transaction, the log is neither changed nor refused', async () => {
  const disks = await changeNotes();
  const log = disks[0]?.findIndex((file) => file.size > 100_000) ?? 0;
  const logs = disks.flatMap((disk) => disk[log] ?? []);
  for (const [change, after] of logs.entries()) {
    const [disk, earlier, before] = [disks[change - 1], logs[change - 2], logs[change - 1]];
    if (!disk || !earlier || !before) continue;
    const { late } = sectorsWritten(earlier, before);
    const { safe } = sectorsWritten(before, after);
    for (let seed = 1; seed < 40; seed += 1) {
      const torn = before.copy();
      const isLost = (at: number) => (Math.imul(seed * 31 + at / SECTOR, 2_654_435_761) >>> 16) % 8 === 0;
      for (const at of late) if (isLost(at)) torn.write(earlier.read(at, at + SECTOR), at);
      for (const at of safe) if (!isLost(at)) torn.write(after.read(at, at + SECTOR), at);
      // SQLite writes nothing else before the log's own head is safe.
      torn.write(after.read(HEAD, HEAD + 32), HEAD);
      const { engine } = start(disk.map((file, index) => (index === log ? torn : file.copy())));
      const db = await engine.open(DB, KEY);
      expect([change, seed, await engine.mend(DB, db)]).toEqual([change, seed, false]);
      const found = await db.all('SELECT DISTINCT change FROM notes');
      expect([[{ change: change - 1 }], [{ change }]]).toContainEqual(found);
    }
  }
});

test('a file that lost its name altogether is kept until another database takes the place', async () => {
  const disk = await fillDisk();
  const log = disk.find((file) => file.size > 10_000);
  const size = log?.size ?? 0;
  log?.write(new Uint8Array(HEAD), 0);
  start(disk);
  const { files, engine } = start(disk);
  expect(files.size(damagedPart(DB))).toBe(size - HEAD);

  const next = await engine.open('next.db', KEY);
  await next.exec('CREATE TABLE notes (text TEXT)');
  await next.close();
  await engine.replace(DB, 'next.db');
  expect(files.size(damagedPart(DB))).toBe(0);
  expect(await countNotes(disk)).toBe(0);
});
