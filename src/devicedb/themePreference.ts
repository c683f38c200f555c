import type { AppDbTx } from './AppDb';
import { getKv, setKv } from './kv';

/** "system" follows the device's own light or dark setting. */
export type ThemePreference = 'light' | 'dark' | 'system';

export const DEFAULT_THEME_PREFERENCE: ThemePreference = 'system';

export function parseThemePreference(text: string | null): ThemePreference {
  return text === 'light' || text === 'dark' || text === 'system' ? text : DEFAULT_THEME_PREFERENCE;
}

export async function getThemePreference(db: AppDbTx): Promise<ThemePreference> {
  return parseThemePreference(await getKv(db, 'theme_preference'));
}

export async function saveThemePreference(db: AppDbTx, preference: ThemePreference): Promise<void> {
  await setKv(db, 'theme_preference', preference);
}
