import { useEffect, type PropsWithChildren } from 'react';

import { useDb } from '@/devicedb/dbContext';
import { getThemePreference, saveThemePreference, type ThemePreference } from '@/devicedb/themePreference';

import { applyThemePreference, useAppliedPreference } from './colorScheme';
import { ThemeContext } from './themeContext';

/** Draws everything below it at once, in the device's own scheme until the stored preference has been read. */
export function ThemeProvider({ children }: PropsWithChildren) {
  const db = useDb();
  const preference = useAppliedPreference();

  useEffect(() => {
    let mounted = true;
    const restore = async () => {
      const stored = await getThemePreference(db);
      if (mounted) applyThemePreference(stored);
    };
    restore().catch(() => {}); // The device's own scheme stays.
    return () => {
      mounted = false;
    };
  }, [db]);

  const setPreference = async (next: ThemePreference) => {
    applyThemePreference(next);
    await saveThemePreference(db, next);
  };

  return <ThemeContext value={{ preference, setPreference }}>{children}</ThemeContext>;
}
