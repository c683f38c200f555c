import { useSyncExternalStore } from 'react';

import { pageSize, watchPageSize } from './pageSize.web';

/** The page's window, of the same size with and without an on-screen keyboard. */
export function useWindowSize(): { width: number; height: number } {
  return {
    width: useSyncExternalStore(watchPageSize, () => pageSize().width),
    height: useSyncExternalStore(watchPageSize, () => pageSize().height),
  };
}
