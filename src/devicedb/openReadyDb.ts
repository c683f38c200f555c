import type { AppDb } from './AppDb';
import { openAppDb } from './openAppDb';
import { runMigrations } from './runMigrations';
import { seedReferenceData } from './seedReferenceData';

let opening: Promise<AppDb> | undefined;

/** The device database, migrated and seeded once per process. After a failure the next call tries afresh. */
export function openReadyDb(): Promise<AppDb> {
  opening ??= open().catch((error: unknown) => {
    opening = undefined;
    throw error;
  });
  return opening;
}

async function open(): Promise<AppDb> {
  const db = await openAppDb();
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
