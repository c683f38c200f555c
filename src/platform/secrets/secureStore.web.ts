// Values lie encrypted in IndexedDB, under a key that the browser uses for us and shows to no script.
const STORE = 'secrets';
const OWN_KEY = ' own key';
const CIPHER = 'AES-GCM';

interface Sealed {
  iv: Uint8Array<ArrayBuffer>;
  data: ArrayBuffer;
}

export async function readSecret(name: string): Promise<string | null> {
  // In one go: the start waits for it.
  const [key, sealed] = await inStore('readonly', (store) => [store.get(OWN_KEY), store.get(name)]);
  if (!sealed) return null;
  const { iv, data } = sealed as Sealed;
  return new TextDecoder().decode(await crypto.subtle.decrypt({ name: CIPHER, iv }, key as CryptoKey, data));
}

export async function writeSecret(name: string, value: string): Promise<void> {
  const iv = crypto.getRandomValues(new Uint8Array(12));
  const [key] = await inStore('readonly', (store) => [store.get(OWN_KEY)]);
  const data = await crypto.subtle.encrypt({ name: CIPHER, iv }, key as CryptoKey, new TextEncoder().encode(value));
  const sealed: Sealed = { iv, data };
  await inStore('readwrite', (store) => [store.put(sealed, name)]);
}

export async function deleteSecret(name: string): Promise<void> {
  await inStore('readwrite', (store) => [store.delete(name)]);
}

/** Answers what the requests have brought once all of them are done. */
async function inStore(mode: IDBTransactionMode, ask: (store: IDBObjectStore) => IDBRequest[]): Promise<unknown[]> {
  const database = (await openDatabase()) ?? (await createDatabase());
  try {
    return await new Promise((resolve, reject) => {
      // A database is encrypted for good once its key is stored, so the key must be on the disk by then.
      const transaction = database.transaction(STORE, mode, { durability: 'strict' });
      const requests = ask(transaction.objectStore(STORE));
      transaction.oncomplete = () => resolve(requests.map(({ result }) => result));
      transaction.onabort = () => reject(transaction.error ?? new Error('The secure store gave up.'));
    });
  } finally {
    database.close();
  }
}

async function createDatabase(): Promise<IDBDatabase> {
  const firstKey = await crypto.subtle.generateKey({ name: CIPHER, length: 256 }, false, ['encrypt', 'decrypt']);
  const database = await openDatabase(firstKey);
  if (!database) throw new Error('The secure store does not open.');
  return database;
}

/** Without a first key it answers null where there is no store yet: none may be without its own key. */
function openDatabase(firstKey?: CryptoKey): Promise<IDBDatabase | null> {
  return new Promise((resolve, reject) => {
    const request = indexedDB.open('secure-store', 1);
    let isMissing = false;
    request.onupgradeneeded = () => {
      isMissing = !firstKey;
      if (firstKey) request.result.createObjectStore(STORE).put(firstKey, OWN_KEY);
      else request.transaction?.abort();
    };
    request.onsuccess = () => resolve(request.result);
    request.onerror = () =>
      isMissing ? resolve(null) : reject(request.error ?? new Error('The secure store does not open.'));
  });
}
