import { createContext, useContext } from 'react';

import type { StoreSettings } from '@/devicedb/storeSettings';

interface Store {
  settings: StoreSettings;
  /** Reads the settings again. */
  reload: () => Promise<void>;
}

export const StoreContext = createContext<Store | null>(null);

export function useStore(): Store {
  const store = useContext(StoreContext);
  if (!store) throw new Error('useStore() used outside a configured StoreProvider');
  return store;
}
