import { deleteItemAsync, getItemAsync, setItemAsync } from 'expo-secure-store';

const PROBE = 'probe';

/** Names hold letters, digits, ".", "-" and "_" alone. */
export async function readSecret(name: string): Promise<string | null> {
  return getItemAsync(name);
}

/** The value is on the disk once this has succeeded. */
export async function writeSecret(name: string, value: string): Promise<void> {
  // On a full disk, the library reports success for everything except deleting. Every change rewrites all entries.
  await setItemAsync(PROBE, '');
  await setItemAsync(name, value);
  try {
    await deleteItemAsync(PROBE);
  } catch (error) {
    // Until the app ends it would still be read.
    await deleteItemAsync(name).catch(() => {});
    throw new Error('The secure store could not be written. Is the storage full?', { cause: error });
  }
}

export async function deleteSecret(name: string): Promise<void> {
  await deleteItemAsync(name);
}
