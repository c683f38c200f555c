import { useSyncExternalStore } from 'react';

import { keyboardInset, watchKeyboard } from '@/platform/keyboard';

/** How far the on-screen keyboard reaches above the bottom edge of the screen; 0 without one. */
export function useKeyboardInset(): number {
  return useSyncExternalStore(watchKeyboard, keyboardInset);
}
