import { sqlEngine } from '@/platform/database/sqlEngine';

import { openWithStoredKey } from './openWithStoredKey';

export { openSuccessor } from './openWithStoredKey';

export const { readsBesideWrites = false } = sqlEngine;

export const openEncryptedDb = openWithStoredKey;
