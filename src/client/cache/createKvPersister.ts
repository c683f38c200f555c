import { parseJsonObject, type JsonObject } from '@/rules/jsonObject';

/** Where the cache is saved in online mode, and in local mode. */
export const CACHE_KEY = 'rq_cache_v1';
export const LOCAL_CACHE_KEY = 'local:rq_cache_v1';

export interface KeyValueStore {
  getValue(key: string): Promise<string | null>;
  setValue(key: string, value: string): Promise<void>;
  removeValue(key: string): Promise<void>;
}

export interface CachePersister {
  /** Says that there is something new. The copy is taken when the write comes; without a pause, that is now. */
  persistClient(takeCopy: () => JsonObject): Promise<void>;
  restoreClient(): Promise<JsonObject | null>;
  removeClient(): Promise<void>;
}

/** After a pause in milliseconds, so that a burst of results costs one write. */
export function createKvPersister(
  getStore: () => Promise<KeyValueStore>,
  key = CACHE_KEY,
  pause = 1000,
): CachePersister {
  let pending: (() => JsonObject) | null = null;
  let timer: ReturnType<typeof setTimeout> | undefined;

  async function write() {
    timer = undefined;
    const store = await getStore();
    // It was removed in the meantime, and must not come back.
    if (!pending) return;
    const copy = pending();
    pending = null;
    await store.setValue(key, JSON.stringify(copy));
  }

  return {
    async persistClient(takeCopy) {
      pending = takeCopy;
      if (pause <= 0) await write();
      else timer ??= setTimeout(() => void write().catch(() => {}), pause);
    },
    async restoreClient() {
      try {
        return parseJsonObject(await (await getStore()).getValue(key));
      } catch {
        return null;
      }
    },
    async removeClient() {
      clearTimeout(timer);
      timer = undefined;
      pending = null;
      await (await getStore()).removeValue(key);
    },
  };
}
