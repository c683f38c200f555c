import { useKeyboardInset } from '@/platform/keyboard';

import { useLowWindow } from './useLowWindow';

/** In a low window the on-screen keyboard only leaves room for the field, so bars that normally stay give way. */
export function useRoomForBar(): boolean {
  const low = useLowWindow();
  return useKeyboardInset() === 0 || !low;
}
