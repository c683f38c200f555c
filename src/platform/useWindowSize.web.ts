import { useSyncExternalStore } from 'react';

/** The page's window, of the same size with and without an on-screen keyboard. */
export function useWindowSize(): { width: number; height: number } {
  return {
    width: useSyncExternalStore(watch, () => window.innerWidth),
    height: useSyncExternalStore(watch, () => window.innerHeight),
  };
}

function watch(changed: () => void): () => void {
  window.addEventListener('resize', changed);
  return () => window.removeEventListener('resize', changed);
}
