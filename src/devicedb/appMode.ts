import type { AppMode } from '@/rules/activeMode';

import type { AppDbTx } from './AppDb';
import { getKv, setKv } from './kv';

/** The mode that was chosen at the device's first start, or null. */
export async function getAppMode(db: AppDbTx): Promise<AppMode | null> {
  const stored = await getKv(db, 'app_mode');
  return stored === 'online' || stored === 'offline' ? stored : null;
}

export async function saveAppMode(db: AppDbTx, mode: AppMode): Promise<void> {
  await setKv(db, 'app_mode', mode);
}

export async function clearAppMode(db: AppDbTx): Promise<void> {
  await db.run("DELETE FROM kv WHERE key = 'app_mode'");
}
