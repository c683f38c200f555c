import { useKeyboardInset } from './sheets/useKeyboardInset';
import { useLowWindow } from './useLowWindow';

/** In a low window the on-screen keyboard leaves room for the field alone: what stays in place gives way. */
export function useRoomForBar(): boolean {
  const low = useLowWindow();
  return useKeyboardInset() === 0 || !low;
}
