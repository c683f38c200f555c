// Values lie encrypted in IndexedDB, under a key that the browser uses for us and shows to no script.
const STORE = 'secrets';
const OWN_KEY = ' own key';
const CIPHER = 'AES-GCM';

interface Sealed {
  iv: Uint8Array<ArrayBuffer>;
  data: ArrayBuffer;
}

export async function readSecret(name: string): Promise<string | null> {
  const sealed = await inStore<Sealed | undefined>('readonly', (store) => store.get(name));
  if (!sealed) return null;
  const data = await crypto.subtle.decrypt({ name: CIPHER, iv: sealed.iv }, await ownKey(), sealed.data);
  return new TextDecoder().decode(data);
}

export async function writeSecret(name: string, value: string): Promise<void> {
  const iv = crypto.getRandomValues(new Uint8Array(12));
  const data = await crypto.subtle.encrypt({ name: CIPHER, iv }, await ownKey(), new TextEncoder().encode(value));
  const sealed: Sealed = { iv, data };
  await inStore('readwrite', (store) => store.put(sealed, name));
}

export async function deleteSecret(name: string): Promise<void> {
  await inStore('readwrite', (store) => store.delete(name));
}

async function ownKey(): Promise<CryptoKey> {
  return inStore<CryptoKey>('readonly', (store) => store.get(OWN_KEY));
}

async function inStore<T>(mode: IDBTransactionMode, use: (store: IDBObjectStore) => IDBRequest<T>): Promise<T> {
  const database = await openDatabase();
  try {
    return await new Promise<T>((resolve, reject) => {
      // A database is encrypted for good once its key is stored: the key must be on the disk by then.
      const transaction = database.transaction(STORE, mode, { durability: 'strict' });
      const request = use(transaction.objectStore(STORE));
      transaction.oncomplete = () => resolve(request.result);
      transaction.onabort = () => reject(transaction.error ?? new Error('The secure store gave up.'));
    });
  } finally {
    database.close();
  }
}

async function openDatabase(): Promise<IDBDatabase> {
  const firstKey = await crypto.subtle.generateKey({ name: CIPHER, length: 256 }, false, ['encrypt', 'decrypt']);
  return new Promise((resolve, reject) => {
    const request = indexedDB.open('secure-store', 1);
    request.onupgradeneeded = () => request.result.createObjectStore(STORE).put(firstKey, OWN_KEY);
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error ?? new Error('The secure store does not open.'));
  });
}
