/** The folder that holds the databases. */
export interface DatabaseFiles {
  /** In bytes; 0 when there is no such file. */
  size(name: string): number;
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
  function remove(name: string): void {
    for (const suffix of ['', '-wal', '-shm', '-journal', '-nameless']) files.remove(name + suffix);
  }

  /** Before each opening: a stop may have come in between. */
  function settle(name: string): void {
    if (files.size(name) > 0 || files.size(`${name}.enc`) === 0) return;
    // What lies beside the old file would be replayed into the new one.
    remove(name);
    files.move(`${name}.enc`, name);
  }

  /** The successor is whole and closed. */
  function replace(name: string, successor: string): void {
    remove(`${name}.enc`);
    files.move(successor, `${name}.enc`);
    files.remove(name);
    settle(name);
  }

  return { remove, settle, replace };
}
