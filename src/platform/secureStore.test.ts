import { expect, test, vi } from 'vitest';

import { deleteSecret, readSecret, writeSecret } from './secureStore.ts';

const disk = vi.hoisted(() => ({ full: false, entries: new Map<string, string>(), reads: 0 }));

// The library keeps what a full disk did not take in memory, and only deleting tells of it.
vi.mock('expo-secure-store', () => {
  const memory = new Map<string, string>();
  function commit() {
    if (!disk.full) disk.entries = new Map(memory);
    return !disk.full;
  }
  return {
    async getItemAsync(name: string) {
      disk.reads += 1;
      return memory.get(name) ?? null;
    },
    setItemAsync: async (name: string, value: string) => {
      memory.set(name, value);
      commit();
    },
    deleteItemAsync: async (name: string) => {
      if (memory.delete(name) && !commit()) throw new Error('Could not delete the item from SecureStore');
    },
  };
});

test('a key that a full disk did not take is refused and forgotten', async () => {
  disk.full = true;
  await expect(writeSecret('key', 'first')).rejects.toThrow('Is the storage full?');
  expect(await readSecret('key')).toBeNull();

  disk.full = false;
  await writeSecret('key', 'second');
  expect([...disk.entries]).toEqual([['key', 'second']]);
});

// Each time, Android may wrongly say that it can't decrypt it, and then the library deletes it.
test('a key is looked up once, and forgotten when it is deleted', async () => {
  await writeSecret('key', 'kept');
  disk.reads = 0;
  expect(await readSecret('key')).toBe('kept');
  expect(disk.reads).toBe(0);
  await deleteSecret('key');
  expect(await readSecret('key')).toBeNull();
});
