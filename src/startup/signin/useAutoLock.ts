import { useEffect } from 'react';
import { AppState } from 'react-native';

import { isLockedOnReturn } from './lockTimes';

/** Locks when the time is up, and on a return after too long: timers sleep in the background. */
export function useAutoLock(expiresAt: number, lock: () => void): void {
  useEffect(() => {
    const timer = setTimeout(lock, Math.max(0, expiresAt - Date.now()));
    let leftAt = AppState.currentState === 'active' ? null : Date.now();
    const watch = AppState.addEventListener('change', (state) => {
      if (state !== 'active') {
        leftAt ??= Date.now();
        return;
      }
      if (isLockedOnReturn({ now: Date.now(), leftAt, expiresAt })) lock();
      leftAt = null;
    });
    return () => {
      clearTimeout(timer);
      watch.remove();
    };
  }, [expiresAt, lock]);
}
