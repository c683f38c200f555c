import type { SqlConnection } from '@/platform/database/driver';

import type { AppDb } from './AppDb';
import { openBeside, openEncryptedDb, openSuccessor } from './openEncryptedDb';
import { queuedDb, type OwnedDb } from './queuedDb';

export const DEVICE_DB = 'quorvel-mirelund.db';

/** Opens a database whose writes are on the disk before they are confirmed, so that a power cut takes back no sale. */
export async function openAppDb(name = DEVICE_DB, { foreignKeys = true } = {}): Promise<OwnedDb> {
  const connection = await openEncryptedDb(name);
  try {
    await prepare(connection, foreignKeys);
  } catch (error) {
    // Each new try opens a connection of its own.
    await connection.close().catch(() => {});
    throw error;
  }
  return queuedDb(connection, openBeside?.bind(null, name));
}

/**
 * Replaces a database that can't be read with a new one. The old file is kept until the new one is complete. Then
 * `letGo` closes it, if it is open.
 */
export async function renewAppDb(
  name: string,
  fill?: (db: AppDb) => Promise<void>,
  letGo?: () => Promise<void>,
): Promise<void> {
  const successor = await openSuccessor(name);
  try {
    await prepare(successor.connection, true);
    await fill?.(queuedDb(successor.connection));
  } catch (error) {
    await successor.discard().catch(() => {});
    throw error;
  }
  await letGo?.();
  await successor.takePlace();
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
  // This writes its statistics, but a device without any free space must still open its shop.
  const counting = connection.exec('PRAGMA optimize = 0x10002').catch(() => {});
  await Promise.all([settings, counting]);
}
