import { useEffect } from 'react';
import { AppState } from 'react-native';

import { isLockedOnReturn, momentIn } from './lockTimes';

const LOOK_MS = 60_000;

/** Locks when the time is up, and on a return after too long. */
export function useAutoLock(expiresAt: number, lock: () => void): void {
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>;
    let left = AppState.currentState === 'background' ? momentIn(0) : null;

    // Timers sleep with the device, so one that fires late means that somebody has returned.
    const lookAgain = () => {
      const pause = Math.min(LOOK_MS, expiresAt - Date.now());
      const due = momentIn(pause);
      timer = setTimeout(() => {
        if (isLockedOnReturn({ now: momentIn(0), left: due, expiresAt })) lock();
        else lookAgain();
      }, pause);
    };
    lookAgain();

    const watch = AppState.addEventListener('change', (state) => {
      if (state !== 'active') {
        if (left === null) left = momentIn(0);
        return;
      }
      if (isLockedOnReturn({ now: momentIn(0), left, expiresAt })) lock();
      left = null;
    });
    return () => {
      clearTimeout(timer);
      watch.remove();
    };
  }, [expiresAt, lock]);
}
