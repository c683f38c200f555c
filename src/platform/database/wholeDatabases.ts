import type { SqlConnection } from './driver';
import { mayHoldMore, mendLog, PAGE } from './mendLog';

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

/** The name for a damaged file that holds a part of this database. While there is one, the database can't be opened. */
export function damagedPart(database: string): string {
  return `${database}-damaged`;
}

/**
 * Keeps each database together with the files that SQLite puts beside it.
 *
 * To replace a database, the new one first gets the name `<name>.enc`. It is used as soon as the old one is deleted. So
 * if the app is stopped at any moment, it finds either the old database or the new one, never half of one.
 */
export function wholeDatabases(files: DatabaseFiles) {
  function removeAll(name: string, suffixes: readonly string[]): void {
    for (const suffix of suffixes) files.remove(name + suffix);
  }

  function remove(name: string): void {
    removeAll(name, ['', '-wal', '-shm', '-journal', '-mended']);
    files.remove(damagedPart(name));
  }

  /** Finishes what was going on when the app was stopped. Called before a database is opened. */
  function settle(name: string): void {
    if (files.size(name) === 0 && files.size(`${name}.enc`) > 0) {
      // SQLite would apply the old database's log to the new one.
      remove(name);
      files.move(`${name}.enc`, name);
    }
    if (files.size(damagedPart(name)) > 0) throw new Error('database disk image is malformed');
    if (files.size(`${name}-mended`) > 0) {
      removeAll(name, ['-wal', '-shm']);
      files.move(`${name}-mended`, `${name}-wal`);
    }
  }

  /** The successor must be complete and closed. */
  function replace(name: string, successor: string): void {
    remove(`${name}.enc`);
    files.move(successor, `${name}.enc`);
    files.remove(name);
    settle(name);
  }

  /**
   * Whether SQLite has ignored a part of the log because of damaged bytes. If so, the connection must be closed. The next
   * `open` uses the mended log, or refuses the database if the log can't be mended.
   */
  async function mend(name: string, connection: SqlConnection): Promise<boolean> {
    const log = `${name}-wal`;
    const [state] = await connection.all<{ log: number }>('PRAGMA wal_checkpoint(NOOP)').catch(() => []);
    const size = files.size(log);
    if (!state || !mayHoldMore(size, state.log, (from, length) => files.read(log, from, length))) return false;
    const bytes = files.read(log, 0, size);
    const outcome = mendLog(bytes, state.log, (number, page) => {
      // Android copies encrypted pages as they are. Browsers encrypt them anew, so there nothing is ever the same.
      const stored = files.read(name, (number - 1) * PAGE, PAGE);
      return stored.length === PAGE && stored.every((byte, index) => byte === page[index]);
    });
    if (outcome === 'fine') return false;
    if (outcome === 'lost') {
      // Closing the connection would delete the log, and the database would then open without it.
      files.move(log, damagedPart(name));
      return true;
    }
    // A half-written file must never pass for the mended log.
    files.remove(`${name}-part`);
    files.write(`${name}-part`, bytes);
    files.move(`${name}-part`, `${name}-mended`);
    return true;
  }

  return { remove, settle, replace, mend };
}
