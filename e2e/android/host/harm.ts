// What can happen to the shop on a phone that is old or was dropped. The app must be started anew afterwards.
import { writeDisk } from './disk';
import { documentPath, fileCopy, fileMove, fileRemove, fileSize } from './engine';
import { secrets, setFreeSpace } from './expoModules';
import { trail } from './faults';

interface Driver {
  open: (file: { name: string; location: string }) => { close: () => void };
}

const PAGE = 4096;
const DATABASE = `${documentPath}/SQLite/quorvel-mirelund.db`;

/** Changes three bytes of the database, or of the log beside it. */
export function damageDatabase(at: number, suffix: '' | '-wal' = ''): void {
  trail.push(`(bytes are damaged${suffix && ' in the log'})`);
  letGo();
  writeDisk(DATABASE + suffix, Uint8Array.of(1, 2, 3), at);
}

/** The disk loses all but the first page while the app is open, which notices it when it needs another one. */
export function loseUnreadPages(): void {
  trail.push('(pages are lost)');
  writeDisk(DATABASE, new Uint8Array((fileSize(DATABASE) ?? 0) - PAGE), PAGE);
}

export function loseKeys(): void {
  trail.push('(the keys are lost)');
  secrets.clear();
}

/** The register's own database can't be unlocked any more. */
export function loseRegisterKey(): void {
  trail.push('(the key of the register is lost)');
  secrets.delete('db_key_terminal.db');
}

export function loseDatabase(): void {
  trail.push('(the database is lost)');
  for (const suffix of ['', '-wal', '-shm']) if (fileSize(DATABASE + suffix) !== null) fileRemove(DATABASE + suffix);
}

/** There is no room for the log that SQLite puts beside a database when it opens it. A folder takes its place. */
export function fillDisk(): void {
  trail.push('(the disk is full)');
  letGo();
  fileRemove(`${DATABASE}-wal`);
  makeFolder(`${DATABASE}-wal`);
  setFreeSpace(0);
}

export function freeDisk(): void {
  trail.push('(the disk has room again)');
  fileRemove(`${DATABASE}-wal`);
  setFreeSpace(1 << 30);
}

/** The database driver makes the folder of a file that it opens. */
function makeFolder(location: string): void {
  const { __OPSQLiteProxy: driver } = globalThis as unknown as { __OPSQLiteProxy: Driver };
  driver.open({ name: 'file', location }).close();
  fileRemove(`${location}/file`);
}

/** The engine still holds the files of the app that was closed. They go on as others, as after the phone was off. */
function letGo(): void {
  for (const path of [DATABASE, `${DATABASE}-wal`]) {
    fileCopy(path, `${path}.copy`);
    fileMove(`${path}.copy`, path);
  }
  if (fileSize(`${DATABASE}-shm`) !== null) fileRemove(`${DATABASE}-shm`);
}
