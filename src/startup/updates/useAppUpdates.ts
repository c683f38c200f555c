import { useEffect } from 'react';
import { AppState } from 'react-native';

import { useUpdateStore } from '@/client/updates/useUpdateStore';

/** Whoever switches between apps doesn't ask each time. */
const PAUSE_MS = 60_000;

/** Where nobody waits for the answer, the first screen is drawn before anything is asked. */
const AFTER_START_MS = 2000;

/** Looks for a newer app at the start, and when somebody comes back to it. */
export function useAppUpdates(awaited: boolean): void {
  const check = useUpdateStore((update) => update.check);
  useEffect(() => {
    let last = 0;
    const look = () => {
      const now = Date.now();
      if (now - last < PAUSE_MS) return;
      last = now;
      void check();
    };
    const start = setTimeout(look, awaited ? 0 : AFTER_START_MS);
    const returning = AppState.addEventListener('change', (state) => {
      if (state === 'active') look();
    });
    return () => {
      clearTimeout(start);
      returning.remove();
    };
  }, [awaited, check]);
}
