import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import createModule from '@journeyapps/wa-sqlite/dist/mc-wa-sqlite.mjs';

import { memoryFiles, MemoryVfs } from './memoryFiles';
import { wasmEngine } from './wasmEngine';

type Engine = ReturnType<typeof wasmEngine>;

let engine: Promise<Engine> | undefined;

/** What runs in a browser's worker, on files in memory. */
export function memoryEngine(): Promise<Engine> {
  engine ??= load();
  return engine;
}

async function load(): Promise<Engine> {
  const wasm = createRequire(import.meta.url).resolve('@journeyapps/wa-sqlite/dist/mc-wa-sqlite.wasm');
  const sqlite = await createModule({ wasmBinary: readFileSync(wasm) });
  return wasmEngine(sqlite, new MemoryVfs('memory', sqlite, memoryFiles));
}
