import { useTerminalAuth } from '@/client/session/useTerminalAuth';

import { catalogApi } from './catalogApi';
import { CatalogSyncService } from './CatalogSyncService';
import { OfflineStore, openTerminalDb } from './OfflineStore';

export interface OfflineStack {
  store: OfflineStore;
  catalog: CatalogSyncService;
}

/** The catalogue is there at once, also where the database fails to open. */
export const catalog = new CatalogSyncService(catalogApi, async () => (await getOfflineStack()).store, currentBranch);

let stack: Promise<OfflineStack> | undefined;

/** The one way to the terminal database, which stays open. After a failure the next call tries again. */
export function getOfflineStack(): Promise<OfflineStack> {
  stack ??= openStack().catch((error: unknown) => {
    stack = undefined;
    throw error;
  });
  return stack;
}

async function openStack(): Promise<OfflineStack> {
  return { store: await OfflineStore.open(await openTerminalDb()), catalog };
}

function currentBranch(): string | null {
  const { token, branchId } = useTerminalAuth.getState();
  return token === null ? null : (branchId ?? '');
}
