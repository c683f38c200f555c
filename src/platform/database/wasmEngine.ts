import type { WasmSqlite } from '@journeyapps/wa-sqlite/dist/mc-wa-sqlite.mjs';
import type { FacadeVFS } from '@journeyapps/wa-sqlite/src/FacadeVFS.js';

import type { SqlEngine } from './driver';
import { rawKey } from './rawKey';
import { WasmConnection } from './WasmConnection';

const OPEN_OR_CREATE = 6;

/** SQLite as WebAssembly, writing the same encrypted files as on Android, over any synchronous file layer. */
export function wasmEngine(sqlite: WasmSqlite, vfs: FacadeVFS): Pick<SqlEngine, 'open' | 'encrypt'> {
  sqlite.vfs_register(vfs, false);
  if (sqlite.ccall('sqlite3mc_vfs_create', 'int', ['string', 'int'], [vfs.name, 0]) !== 0) {
    throw new Error('The database cannot encrypt its files here.');
  }

  function connect(name: string) {
    return new WasmConnection(sqlite, name, OPEN_OR_CREATE, `multipleciphers-${vfs.name}`);
  }

  return {
    async open(name, key) {
      const connection = connect(name);
      if (key !== null) await setKey(connection, 'key', key);
      // WAL needs it where no memory is shared between connections.
      await connection.exec('PRAGMA locking_mode=EXCLUSIVE');
      return connection;
    },
    /** In place, as one transaction: SQLite's own journal restores the plaintext file after a stop. */
    async encrypt(name, key) {
      const connection = connect(name);
      try {
        await connection.exec('PRAGMA locking_mode=EXCLUSIVE; PRAGMA journal_mode=DELETE');
        await setKey(connection, 'rekey', key);
      } finally {
        await connection.close();
      }
    },
  };
}

async function setKey(connection: WasmConnection, pragma: 'key' | 'rekey', key: string) {
  const value = rawKey(key);
  try {
    await connection.exec(`PRAGMA cipher='sqlcipher'; PRAGMA legacy=4; PRAGMA ${pragma}="${value}"`);
  } catch {
    // Without the original error, which can contain the key.
    throw new Error('The database refused its key.');
  }
}
