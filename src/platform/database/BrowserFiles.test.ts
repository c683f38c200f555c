import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import createModule from '@journeyapps/wa-sqlite/dist/mc-wa-sqlite.mjs';
import { expect, test } from 'vitest';

import { browserEngine } from './browserEngine';
import { BrowserFiles, type RawFile } from './BrowserFiles';
import { MemoryFile } from './memoryFiles';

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

async function countNotes(disk: readonly MemoryFile[]) {
  const db = await start(disk).engine.open(DB, KEY);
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

test('a file that lost its whole head gets its name back, and keeps every row', async () => {
  const disk = await fillDisk();
  for (const index of disk.keys()) {
    const damaged = disk.map((file) => file.copy());
    damaged[index]?.write(new Uint8Array(HEAD), 0);
    expect(await countNotes(damaged)).toBe(100);
  }
});

test('a database that is gone does not pass for a new one while its log is there', async () => {
  const disk = await fillDisk();
  disk.find((file) => file.size === 2 * HEAD)?.truncate(HEAD);
  for (let tries = 0; tries < 2; tries += 1) await expect(countNotes(disk)).rejects.toThrow('malformed');
});
