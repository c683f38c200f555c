import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { parseJsonObject } from '@/rules/jsonObject';
import type { PosSession } from '@/rules/records/PosSession';

import { OfflineKeys, type OfflineStore } from './OfflineStore';

// What the register needs to sell without a connection, as it was last known at this workspace and branch.

export interface PinnedCashMethod {
  id: string;
  name: string;
}

/** The shift of whoever is signed in. Null when there is none. */
export async function pinSession(store: OfflineStore, session: PosSession | null): Promise<void> {
  if (session) await store.setValue(shiftKey(), JSON.stringify(session));
  else await store.removeValue(shiftKey());
}

export async function readPinnedSession(store: OfflineStore): Promise<PosSession | null> {
  return parseJsonObject(await store.getValue(shiftKey())) as PosSession | null;
}

export async function pinSnapshotId(store: OfflineStore, id: string): Promise<void> {
  await store.setValue(keyHere(OfflineKeys.snapshotId), id);
}

export function readPinnedSnapshotId(store: OfflineStore): Promise<string | null> {
  return store.getValue(keyHere(OfflineKeys.snapshotId));
}

export async function pinCashMethod(store: OfflineStore, { id, name }: PinnedCashMethod): Promise<void> {
  await store.setValue(keyHere(OfflineKeys.cashMethod), JSON.stringify({ id, name }));
}

export async function readPinnedCashMethod(store: OfflineStore): Promise<PinnedCashMethod | null> {
  return parseJsonObject(await store.getValue(keyHere(OfflineKeys.cashMethod))) as PinnedCashMethod | null;
}

function keyHere(key: string): string {
  const { tenant, branchId } = useTerminalAuth.getState();
  return `${key}:${tenant ?? ''}/${branchId ?? ''}`;
}

function shiftKey(): string {
  return `${keyHere(OfflineKeys.session)}/${useTerminalAuth.getState().user?.id ?? ''}`;
}
