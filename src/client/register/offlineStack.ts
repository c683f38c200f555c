import { OfflineStore, openTerminalDb } from './OfflineStore';

export interface OfflineStack {
  store: OfflineStore;
}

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
  return { store: await OfflineStore.open(await openTerminalDb()) };
}
