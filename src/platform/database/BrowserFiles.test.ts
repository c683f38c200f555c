import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import createModule from '@journeyapps/wa-sqlite/dist/mc-wa-sqlite.mjs';
import { expect, test } from 'vitest';

import { browserEngine } from './browserEngine';
import { BrowserFiles, nameless, type RawFile } from './BrowserFiles';
import { MemoryFile } from './memoryFiles';
import { unlocks } from './unlocks';

const DB = 'shop.db';
const KEY = 'ab'.repeat(32);
/** Where the content of a file begins. */
const HEAD = 4096;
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
  await db.exec('PRAGMA journal_mode = WAL; CREATE TABLE notes (text TEXT)');
  for (let n = 0; n < 100; n += 1) await db.run('INSERT INTO notes VALUES (?)', [String(n).padStart(300)]);
  return disk.map((file) => file.copy());
}

async function countNotes(disk: readonly MemoryFile[]) {
  const { engine } = start(disk);
  let db = await engine.open(DB, KEY);
  if ((await unlocks(db)) && (await engine.mend(DB, db))) {
    await db.close();
    db = await engine.open(DB, KEY);
  }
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
  await db.exec(`PRAGMA journal_mode = WAL; BEGIN; CREATE TABLE notes (text TEXT);
    INSERT INTO notes WITH RECURSIVE n (i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 100)
      SELECT printf('%300d', i) FROM n; COMMIT`);
  const log = disk.findIndex((file) => file.size > 10_000);
  // The log's own head, and the salts and sums of its pages.
  for (const at of [5, 17, 25, 32 + 9, 32 + FRAME + 17]) {
    const damaged = disk.map((file) => file.copy());
    damaged[log]?.write(new Uint8Array([1, 2, 3]), HEAD + at);
    expect([at, await countNotes(damaged)]).toEqual([at, 100]);
  }
});

test('what a power cut tore at the end of the log stays out of it', async () => {
  const disk = await fillDisk();
  const log = disk.find((file) => file.size > 10_000);
  log?.write(new Uint8Array(2000), log.size - 3000);
  expect(await countNotes(disk)).toBe(99);
});

test('a file that lost its name altogether is kept until another database takes the place', async () => {
  const disk = await fillDisk();
  const log = disk.find((file) => file.size > 10_000);
  const size = log?.size ?? 0;
  log?.write(new Uint8Array(HEAD), 0);
  start(disk);
  const { files, engine } = start(disk);
  expect(files.size(nameless(DB))).toBe(size - HEAD);

  const next = await engine.open('next.db', KEY);
  await next.exec('CREATE TABLE notes (text TEXT)');
  await next.close();
  await engine.replace(DB, 'next.db');
  expect(files.size(nameless(DB))).toBe(0);
  expect(await countNotes(disk)).toBe(0);
});
