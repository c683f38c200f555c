import type { SqlConnection, SqlEngine } from './driver';
import { unlocks } from './unlocks';

/** The folder that holds the databases. */
export interface DatabaseFiles {
  /** In bytes; 0 when there is no such file. */
  size(name: string): number;
  /** No error when there is no such file. */
  remove(name: string): void;
  /** To a name that is free. */
  move(from: string, to: string): void;
}

interface Parts {
  files: DatabaseFiles;
  connect: (name: string, key: string | null) => Promise<SqlConnection>;
  /** Writes the whole content of a plaintext database into a new encrypted one. */
  exportEncrypted: (name: string, target: string, key: string) => Promise<void>;
}

/**
 * An engine that encrypts by writing a second file, `<name>.enc`, which then takes the first one's place.
 * The second file counts only once the first is gone, so a half-written one is never taken for the database.
 */
export function fileEngine({ files, connect, exportEncrypted }: Parts): SqlEngine {
  function removeAll(name: string) {
    for (const suffix of ['', '-wal', '-shm', '-journal']) files.remove(name + suffix);
  }

  function finishEncryption(name: string) {
    if (files.size(name) > 0 || files.size(`${name}.enc`) === 0) return;
    // What lies beside the plaintext file would be replayed into the encrypted one.
    removeAll(name);
    files.move(`${name}.enc`, name);
  }

  return {
    async open(name, key) {
      finishEncryption(name);
      return connect(name, key);
    },
    async encrypt(name, key) {
      const copy = `${name}.enc`;
      removeAll(copy);
      await exportEncrypted(name, copy, key);
      const connection = await connect(copy, key);
      const whole = await unlocks(connection);
      await connection.close();
      if (!whole) throw new Error(`The encrypted copy of database ${name} cannot be read.`);
      files.remove(name);
      finishEncryption(name);
    },
  };
}
