import { expect, test, vi } from 'vitest';

import { deleteSecret, readSecret, writeSecret } from './secureStore.ts';

const disk = vi.hoisted(() => ({ full: false, entries: new Map<string, unknown>(), reads: 0 }));
/** Android's key service: until the app ends, the library has no way to one that has restarted, and takes its keys for lost. */
const service = vi.hoisted(() => ({ restarted: false, keys: new Map<string, object>() }));

vi.mock('expo-secure-store', () => {
  const memory = new Map<string, { value: string; key?: object }>();
  const shared = { keychainService: 'key_v1' };
  // The library keeps what a full disk did not take in memory, and only deleting tells of it.
  function commit() {
    if (!disk.full) disk.entries = new Map(Array.from(memory, ([name, { value }]) => [name, value]));
    return !disk.full;
  }
  return {
    async getItemAsync(name: string, { keychainService: alias } = shared) {
      disk.reads += 1;
      const entry = memory.get(`${alias}-${name}`);
      if (entry && !service.restarted && entry.key === service.keys.get(alias)) return entry.value;
      memory.delete(`${alias}-${name}`);
      return null;
    },
    async setItemAsync(name: string, value: string, { keychainService: alias } = shared) {
      if (service.restarted || !service.keys.has(alias)) service.keys.set(alias, {});
      if (service.restarted) throw new Error('Could not retrieve the newly generated secret key entry');
      memory.set(`${alias}-${name}`, { value, key: service.keys.get(alias) });
      commit();
    },
    async deleteItemAsync(name: string, { keychainService: alias } = shared) {
      if (memory.delete(`${alias}-${name}`) && !commit()) throw new Error('Could not delete the item from SecureStore');
    },
  };
});

test('a key that a full disk did not take is refused and forgotten', async () => {
  disk.full = true;
  await expect(writeSecret('key', 'first')).rejects.toThrow('Is the storage full?');
  expect(await readSecret('key')).toBeNull();

  disk.full = false;
  await writeSecret('key', 'second');
  expect([...disk.entries.values()]).toEqual(['second']);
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

test('a sign-in after the key service has restarted costs the shop no key', async () => {
  await writeSecret('key', 'kept');
  service.restarted = true;
  await expect(writeSecret('token', 'new')).rejects.toThrow('Could not retrieve');
  service.restarted = false;
  vi.resetModules();
  const nextStart = await import('./secureStore.ts');
  expect(await nextStart.readSecret('key')).toBe('kept');
});
