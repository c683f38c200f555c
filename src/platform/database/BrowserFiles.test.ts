import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import createModule from '@journeyapps/wa-sqlite/dist/mc-wa-sqlite.mjs';
import { expect, test } from 'vitest';

import { BrowserFiles, nameless, type RawFile } from './BrowserFiles';
import { MemoryFile } from './memoryFiles';
import { wasmEngine } from './wasmEngine';
import { wholeDatabases } from './wholeDatabases';

const DB = 'shop.db';
const KEY = 'ab'.repeat(32);
/** Where the content of a file begins. */
const HEAD = 4096;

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
  return { files, engine: wasmEngine(sqlite, files) };
}

/** The files of a shop whose browser was killed: nearly all of it is still in the log. */
async function fillDisk(): Promise<MemoryFile[]> {
  const disk = Array.from({ length: 4 }, () => new MemoryFile());
  const db = await start(disk).engine.open(DB, KEY);
  await db.exec(`PRAGMA journal_mode = WAL; CREATE TABLE notes (text TEXT);
    WITH RECURSIVE n (i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 100)
    INSERT INTO notes SELECT printf('%0300d', i) FROM n`);
  return disk.map((file) => file.copy());
}

test('wherever a few bytes of a head are damaged, its file keeps its name and every row', async () => {
  const disk = await fillDisk();
  for (const index of disk.keys()) {
    for (let at = 0; at < HEAD; at += 97) {
      const damaged = disk.map((file) => file.copy());
      damaged[index]?.write(new Uint8Array([1, 2, 3]), at);
      const db = await start(damaged).engine.open(DB, KEY);
      expect(await db.all('SELECT count(*) AS count FROM notes')).toEqual([{ count: 100 }]);
      await db.close();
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
  expect(files.size(nameless(DB))).toBe(size - HEAD);

  const next = await engine.open('next.db', KEY);
  await next.exec('CREATE TABLE notes (text TEXT)');
  await next.close();
  wholeDatabases(files).replace(DB, 'next.db');
  expect(files.size(nameless(DB))).toBe(0);
  const db = await start(disk).engine.open(DB, KEY);
  expect(await db.all('SELECT count(*) AS count FROM notes')).toEqual([{ count: 0 }]);
});
