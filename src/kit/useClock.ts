import { useSyncExternalStore } from 'react';
import { AppState } from 'react-native';

import { phDayKey } from '@/rules/businessTime';

/**
 * A value that depends on the time, for pages that stay open. It is read again every minute, and when somebody returns to
 * the app. `read` must give the same value until the page has to change.
 */
export function useClock<Value extends string | number>(read: () => Value): Value {
  return useSyncExternalStore(watchClock, read);
}

/** The business day. */
export function useToday(): string {
  return useClock(today);
}

function today(): string {
  return phDayKey(Date.now());
}

function watchClock(onLook: () => void): () => void {
  const timer = setInterval(onLook, 60_000);
  const returning = AppState.addEventListener('change', onLook);
  return () => {
    clearInterval(timer);
    returning.remove();
  };
}
