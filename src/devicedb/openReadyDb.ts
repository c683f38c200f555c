import type { AppDb } from './AppDb';
import { openAppDb, openNextAppDb } from './openAppDb';
import type { OwnedDb } from './queuedDb';
import { listApplied, runMigrations } from './runMigrations';
import { seedReferenceData } from './seedReferenceData';

interface Opening {
  opened: Promise<OwnedDb>;
  /** The migrations of before; null on a new device. */
  applied: Promise<number[] | null>;
  ready: Promise<AppDb>;
  isReady: boolean;
}

let opening: Opening | undefined;

/** The device database, migrated and seeded once per process. After a failure the next call tries afresh. */
export function openReadyDb(): Promise<AppDb> {
  return open().ready;
}

/** Whether the database is new and its tables are still being made: then nothing has been chosen or saved here. */
export async function isNewDevice(): Promise<boolean> {
  const current = open();
  return (await current.applied) === null && !current.isReady;
}

/**
 * Puts a new database in the place of one that can't be read. That one stays until the new one is filled and whole. The
 * app must start anew.
 */
export async function renewDb(fill: (db: AppDb) => Promise<void>): Promise<void> {
  const next = await openNextAppDb();
  await prepare(next.db);
  try {
    await fill(next.db);
  } catch (error) {
    await next.db.close().catch(() => {});
    throw error;
  }
  // Closed later, SQLite would clear away what then lies beside the new one.
  const before = opening;
  opening = undefined;
  await before?.opened.then((db) => db.close()).catch(() => {});
  await next.takePlace();
}

function open(): Opening {
  if (opening) return opening;
  const opened = openAppDb();
  const applied = opened.then(listApplied);
  const current: Opening = { opened, applied, ready: opened.then(prepare), isReady: false };
  opening = current;
  // Whoever waits for the database hears of it.
  applied.catch(() => {});
  void settle(current);
  return current;
}

async function settle(current: Opening): Promise<void> {
  try {
    await current.ready;
    current.isReady = true;
  } catch {
    opening = undefined;
  }
}

async function prepare(db: OwnedDb): Promise<AppDb> {
  try {
    await runMigrations(db);
    await seedReferenceData(db);
    return db;
  } catch (error) {
    // Each new try opens a connection of its own.
    await db.close().catch(() => {});
    throw error;
  }
}
