import { useEffect, type PropsWithChildren } from 'react';

import { openReadyDb } from '@/devicedb/openReadyDb';
import { getThemePreference, saveThemePreference, type ThemePreference } from '@/devicedb/themePreference';

import { applyThemePreference, useAppliedPreference } from './colorScheme';
import { ThemeContext } from './themeContext';

/** Draws everything below it at once, in the device's own colour scheme until the stored preference has been read. */
export function ThemeProvider({ children }: PropsWithChildren) {
  const preference = useAppliedPreference();

  useEffect(() => {
    let mounted = true;
    const restore = async () => {
      const stored = await getThemePreference(await openReadyDb());
      if (mounted) applyThemePreference(stored);
    };
    restore().catch(() => {}); // The device's own scheme stays.
    return () => {
      mounted = false;
    };
  }, []);

  return <ThemeContext value={{ preference, setPreference }}>{children}</ThemeContext>;
}

async function setPreference(next: ThemePreference): Promise<void> {
  applyThemePreference(next);
  await saveThemePreference(await openReadyDb(), next);
}
