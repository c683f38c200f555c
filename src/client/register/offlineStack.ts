import { isUnreadable } from '@/platform/isDamaged';

import { catalogApi } from './catalogApi';
import { CatalogSyncService } from './CatalogSyncService';
import { OfflineStore, openTerminalDb, renewTerminalDb } from './OfflineStore';
import { cataloguePlace, uploadWorkspace } from './place';
import { createTransaction } from './sales';
import { SaleSyncService } from './SaleSyncService';

export interface OfflineStack {
  store: OfflineStore;
  catalog: CatalogSyncService;
  saleSync: SaleSyncService;
}

/** The catalogue can be used at once, even if the database fails to open. */
export const catalog = new CatalogSyncService(catalogApi, async () => (await getOfflineStack()).store, cataloguePlace);

let stack: Promise<OfflineStack> | undefined;
let isOutdated = false;

/** The only way to the terminal database, which then stays open. After a failure, the next call tries again. */
export function getOfflineStack(): Promise<OfflineStack> {
  stack ??= openStack().catch((error: unknown) => {
    stack = undefined;
    throw error;
  });
  return stack;
}

/**
 * For the start after the shop's data was replaced, before anything is read. If it fails, nobody can see the old shop
 * either: the database only opens once it has been emptied.
 */
export async function forgetOldShop(): Promise<void> {
  isOutdated = true;
  try {
    await emptyOutdated((await getOfflineStack()).store);
  } catch (error) {
    if (!isUnreadable(error)) throw error;
    // What it held is lost. Without another one the new shop could neither print nor sell without a connection.
    await renewTerminalDb();
  }
}

async function openStack(): Promise<OfflineStack> {
  const db = await openTerminalDb();
  try {
    const store = await OfflineStore.open(db);
    await emptyOutdated(store);
    return { store, catalog, saleSync: new SaleSyncService({ createTransaction }, store, uploadWorkspace) };
  } catch (error) {
    // Each new try opens its own connection.
    await db.close().catch(() => {});
    throw error;
  }
}

async function emptyOutdated(store: OfflineStore): Promise<void> {
  if (isOutdated) await store.forgetShop();
  isOutdated = false;
}
