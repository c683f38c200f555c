import { createContext, useContext } from 'react';

import type { StoreSettings } from '@/devicedb/storeSettings';
import type { TenantRecord } from '@/devicedb/tenant';

interface Store {
  settings: StoreSettings;
  /** What the server would know of the shop; null until something is saved of it. */
  tenant: TenantRecord | null;
  /** Reads both again. */
  reload: () => Promise<void>;
}

export const StoreContext = createContext<Store | null>(null);

export function useStore(): Store {
  const store = useContext(StoreContext);
  if (!store) throw new Error('useStore() used outside a configured StoreProvider');
  return store;
}
