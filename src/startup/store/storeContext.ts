import { createContext, useContext } from 'react';

import type { StoreSettings } from '@/devicedb/storeSettings';
import type { TenantRecord } from '@/rules/records/TenantRecord';

interface Store {
  settings: StoreSettings;
  /** The shop as a server would describe it. */
  tenant: TenantRecord;
  /** Reads both again. */
  reload: () => Promise<void>;
}

export const StoreContext = createContext<Store | null>(null);

export function useStore(): Store {
  const store = useContext(StoreContext);
  if (!store) throw new Error('useStore() used outside a configured StoreProvider');
  return store;
}
