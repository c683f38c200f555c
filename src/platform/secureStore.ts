import { deleteItemAsync, getItemAsync, setItemAsync } from 'expo-secure-store';

/** Names hold letters, digits, ".", "-" and "_" alone. */
export async function readSecret(name: string): Promise<string | null> {
  return getItemAsync(name);
}

export async function writeSecret(name: string, value: string): Promise<void> {
  await setItemAsync(name, value);
}

export async function deleteSecret(name: string): Promise<void> {
  await deleteItemAsync(name);
}
