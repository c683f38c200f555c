import { deleteItemAsync, getItemAsync, setItemAsync } from 'expo-secure-store';

const PROBE = 'probe';

/**
 * Every value that was read or written. When Android's key service restarts, the library takes a value that it can't
 * decrypt for a lost one and deletes it, with it the key of the shop's database: nothing is looked up twice.
 */
const known = new Map<string, string>();

/**
 * Each value has a key of its own in Android's key store. After such a restart, the library replaces the key that it
 * writes with, and whatever else that key had encrypted can't be read any more.
 */
const apart = (name: string) => ({ keychainService: name });

/** Names hold letters, digits, ".", "-" and "_" alone. */
export async function readSecret(name: string): Promise<string | null> {
  // Values of before share one key.
  const value = known.get(name) ?? (await getItemAsync(name, apart(name))) ?? (await getItemAsync(name));
  if (value !== null) known.set(name, value);
  return value;
}

/** The value is on the disk once this has succeeded. */
export async function writeSecret(name: string, value: string): Promise<void> {
  // On a full disk, the library reports success for everything except deleting. Every change rewrites all entries.
  known.delete(name);
  await setItemAsync(PROBE, '', apart(PROBE));
  await setItemAsync(name, value, apart(name));
  try {
    await deleteItemAsync(PROBE, apart(PROBE));
  } catch (error) {
    // Until the app ends it would still be read.
    await deleteItemAsync(name, apart(name)).catch(() => {});
    throw new Error('The secure store could not be written. Is the storage full?', { cause: error });
  }
  known.set(name, value);
}

export async function deleteSecret(name: string): Promise<void> {
  try {
    await deleteItemAsync(name, apart(name));
    await deleteItemAsync(name);
  } finally {
    known.delete(name);
  }
}
