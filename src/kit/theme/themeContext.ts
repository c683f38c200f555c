import { createContext, useContext } from 'react';

import type { ThemePreference } from '@/devicedb/themePreference';

interface ThemeChoice {
  preference: ThemePreference;
  /** Applies the preference at once; the promise settles when it is stored. */
  setPreference: (preference: ThemePreference) => Promise<void>;
}

export const ThemeContext = createContext<ThemeChoice | null>(null);

export function useThemePreference(): ThemeChoice {
  const choice = useContext(ThemeContext);
  if (!choice) throw new Error('useThemePreference() used outside a ThemeProvider');
  return choice;
}
