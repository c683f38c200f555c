/** The folder that holds the databases. */
export interface DatabaseFiles {
  /** In bytes; 0 when there is no such file. */
  size(name: string): number;
  /** No error when there is no such file. */
  remove(name: string): void;
  /** To a name that is free. */
  move(from: string, to: string): void;
}

/** The name for a file that lost its own: it may hold the whole database. */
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
  function remove(name: string): void {
    for (const suffix of ['', '-wal', '-shm', '-journal']) files.remove(name + suffix);
    files.remove(damagedPart(name));
  }

  /** Finishes what was going on when the app was stopped. Called before a database is opened. */
  function settle(name: string): void {
    if (files.size(name) === 0 && files.size(`${name}.enc`) > 0) {
      // SQLite would apply the old database's log to the new one.
      remove(name);
      files.move(`${name}.enc`, name);
    }
    // SQLite notices by itself if a file that lost its name is something else.
    const missing = [name, `${name}-wal`].find((file) => files.size(file) === 0);
    if (missing && files.size(damagedPart(name)) > 0) {
      files.remove(missing);
      files.move(damagedPart(name), missing);
    }
    // SQLite would delete this log, and the database would pass for a new one.
    if (files.size(name) === 0 && files.size(`${name}-wal`) > 0) throw new Error('database disk image is malformed');
  }

  /** The successor must be complete and closed. */
  function replace(name: string, successor: string): void {
    remove(`${name}.enc`);
    files.move(successor, `${name}.enc`);
    files.remove(name);
    settle(name);
  }

  return { remove, settle, replace };
}
