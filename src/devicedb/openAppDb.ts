import type { SqlConnection } from '@/platform/database/driver';

import { openBeside, openEncryptedDb, openSuccessor } from './openEncryptedDb';
import { queuedDb, type OwnedDb } from './queuedDb';

const DEVICE_DB = 'quorvel-mirelund.db';

/** Opens a database whose writes are on the disk before they answer: a power cut takes no sale back. */
export async function openAppDb(name = DEVICE_DB, { foreignKeys = true } = {}): Promise<OwnedDb> {
  const connection = await openEncryptedDb(name);
  await prepare(connection, foreignKeys);
  return queuedDb(connection, openBeside?.bind(null, name));
}

/** An empty database. It counts once it has taken the place of the one that is there. */
export async function openNextAppDb(name = DEVICE_DB): Promise<{ db: OwnedDb; takePlace: () => Promise<void> }> {
  const successor = await openSuccessor(name);
  await prepare(successor.connection, true);
  return { db: queuedDb(successor.connection), takePlace: () => successor.takePlace() };
}

async function prepare(connection: SqlConnection, foreignKeys: boolean): Promise<void> {
  const settings = connection.exec(`
    PRAGMA busy_timeout = 5000;
    PRAGMA journal_mode = WAL;
    PRAGMA synchronous = FULL;
    PRAGMA foreign_keys = ${foreignKeys ? 'ON' : 'OFF'};
    PRAGMA temp_store = MEMORY;
    PRAGMA cache_size = -8000;
    PRAGMA analysis_limit = 400;
  `);
  // It writes what it counted: a device without any room left opens its shop all the same.
  const counting = connection.exec('PRAGMA optimize = 0x10002').catch(() => {});
  try {
    await Promise.all([settings, counting]);
  } catch (error) {
    await connection.close().catch(() => {});
    throw error;
  }
}
