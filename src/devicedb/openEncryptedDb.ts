import { sqlEngine } from '@/platform/database/sqlEngine';

import { openBesideWithKey, openWithStoredKey } from './openWithStoredKey';

export { openSuccessor } from './openWithStoredKey';

export const openEncryptedDb = openWithStoredKey;

/** Where one connection can read while another one writes. */
export const openBeside = sqlEngine.readsBesideWrites ? openBesideWithKey : undefined;
