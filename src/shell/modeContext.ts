import { createContext, useContext } from 'react';

import type { AppMode } from '@/rules/activeMode';

interface ModeState {
  mode: AppMode;
  /** Forgets the chosen mode, closes everything below the mode gate and asks again. */
  resetMode: () => Promise<void>;
}

export const ModeContext = createContext<ModeState | null>(null);

export function useMode(): ModeState {
  const state = useContext(ModeContext);
  if (!state) throw new Error('useMode() used outside ModeProvider');
  return state;
}
