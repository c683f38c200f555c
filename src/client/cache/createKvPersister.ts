import { parseJsonObject, type JsonObject } from '@/rules/jsonObject';

/** Where the cache of online mode is saved, and that of local mode. */
export const CACHE_KEY = 'rq_cache_v1';
export const LOCAL_CACHE_KEY = 'local:rq_cache_v1';

/** A burst of results costs one write. */
const PAUSE = 1000;

export interface KeyValueStore {
  getValue(key: string): Promise<string | null>;
  setValue(key: string, value: string): Promise<void>;
  removeValue(key: string): Promise<void>;
}

export interface CachePersister {
  /** Says that there is something new. The copy is taken when the write comes. */
  persistClient(takeCopy: () => JsonObject): void;
  restoreClient(): Promise<JsonObject | null>;
  removeClient(): Promise<void>;
}

export function createKvPersister(getStore: () => Promise<KeyValueStore>, key = CACHE_KEY): CachePersister {
  let pending: (() => JsonObject) | null = null;
  let timer: ReturnType<typeof setTimeout> | undefined;

  async function write() {
    timer = undefined;
    const store = await getStore();
    // Removed in the meantime: then it must not come back.
    if (!pending) return;
    const copy = pending();
    pending = null;
    await store.setValue(key, JSON.stringify(copy));
  }

  return {
    persistClient(takeCopy) {
      pending = takeCopy;
      timer ??= setTimeout(() => void write().catch(() => {}), PAUSE);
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
