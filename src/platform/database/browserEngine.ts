import type { WasmSqlite } from '@journeyapps/wa-sqlite/dist/mc-wa-sqlite.mjs';

import type { BrowserFiles } from './BrowserFiles';
import type { SqlEngine } from './driver';
import { wasmEngine } from './wasmEngine';
import { wholeDatabases } from './wholeDatabases';

/** SQLite on the files that a browser's worker holds. */
export function browserEngine(sqlite: WasmSqlite, files: BrowserFiles): SqlEngine {
  const wasm = wasmEngine(sqlite, files);
  const databases = wholeDatabases(files);
  return {
    async open(name, key) {
      databases.settle(name);
      return wasm.open(name, key);
    },
    encrypt: wasm.encrypt,
    remove: async (name) => databases.remove(name),
    replace: async (name, successor) => databases.replace(name, successor),
  };
}
