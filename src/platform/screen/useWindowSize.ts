import { useSafeAreaFrame } from 'react-native-safe-area-context';

/** The app's window, of the same size with and without an on-screen keyboard. */
export function useWindowSize(): { width: number; height: number } {
  return useSafeAreaFrame();
}
