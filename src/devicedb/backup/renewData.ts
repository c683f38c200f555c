import { saveAppMode } from '@/devicedb/appMode';
import { setKv } from '@/devicedb/kv';
import { renewDb } from '@/devicedb/openReadyDb';
import { WILDCARD } from '@/rules/permissions';

import { REPLACED_KV } from './dataTables';
import { importData } from './importData';
import type { BackupFile } from './readBackup';

// For a shop that can't be read: nobody can be asked for a PIN, and anybody could clear the app's storage as well.

/** Fills a new database with a backup. Until that is whole, everything stays as it is. */
export function restoreAnew(file: BackupFile): Promise<void> {
  return renewDb(async (db) => {
    // No backup carries it.
    await saveAppMode(db, 'offline');
    await importData(db, file, { permissions: [WILDCARD] });
  });
}

/** Leaves a device without a shop. */
export function eraseAnew(): Promise<void> {
  return renewDb((db) => setKv(db, REPLACED_KV, 'erase'));
}
