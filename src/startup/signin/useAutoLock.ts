import { useEffect } from 'react';
import { AppState } from 'react-native';

import { isLockedOnReturn } from './lockTimes';

const LOOK_MS = 60_000;

/** Locks when the time is up, and on a return after too long. */
export function useAutoLock(expiresAt: number, lock: () => void): void {
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>;
    let leftAt = AppState.currentState === 'background' ? Date.now() : null;

    // Timers sleep with the device. One that comes too late tells of a return that nobody else reports.
    const lookAgain = () => {
      const due = Math.min(Date.now() + LOOK_MS, expiresAt);
      timer = setTimeout(() => {
        if (isLockedOnReturn({ now: Date.now(), leftAt: due, expiresAt })) lock();
        else lookAgain();
      }, due - Date.now());
    };
    lookAgain();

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
