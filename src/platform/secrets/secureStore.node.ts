const secrets = new Map<string, string>();

/** Lets a test refuse access to an entry. */
export const storeFaults: { reads?: string; writes?: string; deletes?: string } = {};

export async function readSecret(name: string): Promise<string | null> {
  if (storeFaults.reads === name) throw new Error('The secure store does not open.');
  return secrets.get(name) ?? null;
}

export async function writeSecret(name: string, value: string): Promise<void> {
  if (storeFaults.writes === name) throw new Error('The storage is full.');
  secrets.set(name, value);
}

export async function deleteSecret(name: string): Promise<void> {
  if (storeFaults.deletes === name) throw new Error('The storage is full.');
  secrets.delete(name);
}
