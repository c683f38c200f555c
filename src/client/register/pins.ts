import { shopOf } from '@/client/session/shopOf';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { parseJsonObject } from '@/rules/jsonObject';
import type { PosSession } from '@/rules/records/PosSession';

import { OfflineKeys, type OfflineStore } from './OfflineStore';

// What the register needs to sell offline, as last known for this workspace and branch.

export interface PinnedCashMethod {
  id: string;
  name: string;
}

/** The shift of whoever is signed in. Null when there is none. */
export async function pinSession(store: OfflineStore, session: PosSession | null): Promise<void> {
  if (session) await store.setValue(ownKey(OfflineKeys.session), JSON.stringify(session));
  else await store.removeValue(ownKey(OfflineKeys.session));
}

export async function readPinnedSession(store: OfflineStore): Promise<PosSession | null> {
  return parseJsonObject(await store.getValue(ownKey(OfflineKeys.session))) as PosSession | null;
}

/** What this person has sent without an answer so far. Null once it is answered. */
export async function pinSentCart(store: OfflineStore, cart: string | null): Promise<void> {
  if (cart === null) await store.removeValue(ownKey(OfflineKeys.sentCart));
  else await store.setValue(ownKey(OfflineKeys.sentCart), cart);
}

export function readSentCart(store: OfflineStore): Promise<string | null> {
  return store.getValue(ownKey(OfflineKeys.sentCart));
}

export async function pinCashMethod(store: OfflineStore, { id, name }: PinnedCashMethod): Promise<void> {
  await store.setValue(keyHere(OfflineKeys.cashMethod), JSON.stringify({ id, name }));
}

export async function readPinnedCashMethod(store: OfflineStore): Promise<PinnedCashMethod | null> {
  return parseJsonObject(await store.getValue(keyHere(OfflineKeys.cashMethod))) as PinnedCashMethod | null;
}

function keyHere(key: string): string {
  return `${key}:${shopOf(useTerminalAuth.getState())}`;
}

function ownKey(key: string): string {
  return `${keyHere(key)}/${useTerminalAuth.getState().user?.id ?? ''}`;
}
