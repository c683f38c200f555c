import { parseJsonObject } from '@/rules/jsonObject';
import { isBeforeRelease } from '@/rules/releaseDay';

/** The small values of the terminal's own database. */
export interface KeyValueStore {
  getValue: (key: string) => Promise<string | null>;
  setValue: (key: string, value: string) => Promise<void>;
  removeValue: (key: string) => Promise<void>;
}

/** A delivery that was typed and not sent yet. */
export interface ReceiptSession<Entry> {
  /** When it was first saved, in milliseconds. */
  createdAt: number;
  savedAt: number;
  data: Entry;
}

/** Entries are stored per owner, so that two people who take turns each keep their own. */
export const RECEIPT_SESSION_KEY = 'gr_session_v1:';

export const RECEIPT_SESSION_TTL_MS = 86_400_000;

/** An entry that can't be restored is removed. `readEntry` returns null for an unknown format. */
export async function loadReceiptSession<Entry>(
  store: KeyValueStore,
  owner: string,
  readEntry: (data: unknown) => Entry | null,
  now = Date.now(),
): Promise<ReceiptSession<Entry> | null> {
  const stored = await store.getValue(RECEIPT_SESSION_KEY + owner);
  if (stored === null) return null;
  const session = parseJsonObject(stored);
  const createdAt = Number(session?.createdAt ?? Number.NaN);
  // What was typed while the clock was years behind is younger than it says.
  const isYoung = now - createdAt <= RECEIPT_SESSION_TTL_MS || isBeforeRelease(createdAt);
  const data = isYoung ? readEntry(session?.data) : null;
  if (data !== null) return { createdAt, savedAt: Number(session?.savedAt), data };
  await clearReceiptSession(store, owner);
  return null;
}

export function saveReceiptSession<Entry>(store: KeyValueStore, owner: string, session: ReceiptSession<Entry>) {
  return store.setValue(RECEIPT_SESSION_KEY + owner, JSON.stringify(session));
}

export function clearReceiptSession(store: KeyValueStore, owner: string): Promise<void> {
  return store.removeValue(RECEIPT_SESSION_KEY + owner);
}
