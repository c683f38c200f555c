import type { SqlConnection } from './driver';
import { mayBeCut, mendLog } from './mendLog';

/** The folder that holds the databases. */
export interface DatabaseFiles {
  /** In bytes; 0 when there is no such file. */
  size(name: string): number;
  read(name: string, from: number, length: number): Uint8Array<ArrayBuffer>;
  /** As a new file. */
  write(name: string, bytes: Uint8Array<ArrayBuffer>): void;
  /** No error when there is no such file. */
  remove(name: string): void;
  /** To a name that is free. */
  move(from: string, to: string): void;
}

/**
 * Databases with what SQLite keeps beside them. One takes another's place as `<name>.enc`, which counts only once the
 * other is gone: a stop leaves one of the two, and a half-written one is never taken for the database.
 */
export function wholeDatabases(files: DatabaseFiles) {
  function removeAll(name: string, suffixes: readonly string[]): void {
    for (const suffix of suffixes) files.remove(name + suffix);
  }

  function remove(name: string): void {
    removeAll(name, ['', '-wal', '-shm', '-journal', '-mended', '-nameless']);
  }

  /** Before each opening: a stop may have come in between. */
  function settle(name: string): void {
    if (files.size(name) === 0 && files.size(`${name}.enc`) > 0) {
      // What lies beside the old file would be replayed into the new one.
      remove(name);
      files.move(`${name}.enc`, name);
    }
    if (files.size(`${name}-mended`) > 0) {
      removeAll(name, ['-wal', '-shm']);
      files.move(`${name}-mended`, `${name}-wal`);
    }
  }

  /** The successor is whole and closed. */
  function replace(name: string, successor: string): void {
    remove(`${name}.enc`);
    files.move(successor, `${name}.enc`);
    files.remove(name);
    settle(name);
  }

  /**
   * Whether SQLite has read less of a log than was written, for damaged bytes in the middle. Then a mended one waits
   * for the next opening.
   */
  async function mend(name: string, connection: SqlConnection): Promise<boolean> {
    const log = `${name}-wal`;
    const [state] = await connection.all<{ log: number }>('PRAGMA wal_checkpoint(NOOP)').catch(() => []);
    const size = files.size(log);
    if (!state || !mayBeCut(size, state.log, (from, length) => files.read(log, from, length))) return false;
    const bytes = files.read(log, 0, size);
    if (!mendLog(bytes)) return false;
    files.remove(`${name}-part`);
    files.write(`${name}-part`, bytes);
    files.move(`${name}-part`, `${name}-mended`);
    return true;
  }

  return { remove, settle, replace, mend };
}
