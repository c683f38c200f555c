import { useSyncExternalStore } from 'react';
import { AppState } from 'react-native';

import { phDayKey } from '@/rules/businessTime';

/** What is read from the clock, for a page that stays open: looked at each minute, and on coming back to the app. */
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
