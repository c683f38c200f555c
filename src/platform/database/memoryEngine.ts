import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import createModule from '@journeyapps/wa-sqlite/dist/mc-wa-sqlite.mjs';

import type { SqlEngine } from './driver';
import { memoryFiles, MemoryVfs } from './memoryFiles';
import { wasmEngine } from './wasmEngine';

let engine: Promise<SqlEngine> | undefined;

/** What runs in a browser's worker, on files in memory. */
export function memoryEngine(): Promise<SqlEngine> {
  engine ??= load();
  return engine;
}

async function load(): Promise<SqlEngine> {
  const wasm = createRequire(import.meta.url).resolve('@journeyapps/wa-sqlite/dist/mc-wa-sqlite.wasm');
  const sqlite = await createModule({ wasmBinary: readFileSync(wasm) });
  return wasmEngine(sqlite, new MemoryVfs('memory', sqlite, memoryFiles));
}
