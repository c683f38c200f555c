import type { AppDb } from './AppDb';
import { DEVICE_DB, openAppDb, renewAppDb } from './openAppDb';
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

/** The device database, migrated and seeded once per process. After a failure, the next call tries again. */
export function openReadyDb(): Promise<AppDb> {
  return open().ready;
}

/** Whether the database is new and its tables are still being created: then nothing has been chosen or saved here. */
export async function isNewDevice(): Promise<boolean> {
  const current = open();
  return (await current.applied) === null && !current.isReady;
}

/** Replaces the device's database, which can't be read, with a new one. The app has to start again afterwards. */
export function renewDb(fill: (db: AppDb) => Promise<void>): Promise<void> {
  const fillAll = async (db: AppDb) => {
    await runMigrations(db);
    await seedReferenceData(db);
    await fill(db);
  };
  return renewAppDb(DEVICE_DB, fillAll, async () => {
    const before = opening;
    opening = undefined;
    // If it were closed later, SQLite would delete the log of the new one, which has the same name.
    await before?.opened.then((db) => db.close()).catch(() => {});
  });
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
