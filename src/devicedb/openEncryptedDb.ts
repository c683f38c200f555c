import { sqlEngine } from '@/platform/database/sqlEngine';

import { openBesideWithKey, openWithStoredKey } from './openWithStoredKey';

export { openSuccessor } from './openWithStoredKey';

export const openEncryptedDb = openWithStoredKey;

/** Opens a second connection that can read while the first one writes. Undefined where that is impossible. */
export const openBeside = sqlEngine.readsBesideWrites ? openBesideWithKey : undefined;
