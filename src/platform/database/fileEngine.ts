import type { SqlConnection, SqlEngine } from './driver';
import { unlocks } from './unlocks';
import { wholeDatabases, type DatabaseFiles } from './wholeDatabases';

interface Parts {
  files: DatabaseFiles;
  connect: (name: string, key: string | null) => Promise<SqlConnection>;
  /** Writes the whole content of a plaintext database into a new encrypted one. */
  exportEncrypted: (name: string, target: string, key: string) => Promise<void>;
}

/** An engine that encrypts by writing a second file, which then takes the first one's place. */
export function fileEngine({ files, connect, exportEncrypted }: Parts): SqlEngine {
  const databases = wholeDatabases(files);
  return {
    async open(name, key) {
      databases.settle(name);
      return connect(name, key);
    },
    async encrypt(name, key) {
      const copy = `${name}.enc`;
      databases.remove(copy);
      await exportEncrypted(name, copy, key);
      const connection = await connect(copy, key);
      const whole = await unlocks(connection).finally(() => connection.close());
      if (!whole) throw new Error(`The encrypted copy of database ${name} cannot be read.`);
      files.remove(name);
      databases.settle(name);
    },
    async remove(name) {
      databases.remove(name);
    },
    async replace(name, successor) {
      databases.replace(name, successor);
    },
  };
}
