import { openEncryptedDb, readsBesideWrites } from './openEncryptedDb';
import { queuedDb, type OwnedDb } from './queuedDb';

/** Opens a database whose writes are on the disk before they answer: a power cut takes no sale back. */
export async function openAppDb(name = 'quorvel-mirelund.db', { foreignKeys = true } = {}): Promise<OwnedDb> {
  const connection = await openEncryptedDb(name);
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
  await Promise.all([settings, counting]);
  return queuedDb(connection, readsBesideWrites ? () => openEncryptedDb(name) : undefined);
}
