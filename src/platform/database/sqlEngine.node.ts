import type { SqlEngine } from './driver';
import { fileEngine } from './fileEngine';
import { memoryEngine } from './memoryEngine';
import { MemoryFile, memoryFiles } from './memoryFiles';

/** The browser's SQLite on files in memory, which it encrypts step by step as Android does. */
export const sqlEngine: SqlEngine = fileEngine({
  files: {
    size: (name) => memoryFiles.get(name)?.size ?? 0,
    remove: (name) => memoryFiles.delete(name),
    move(from, to) {
      const file = memoryFiles.get(from) ?? new MemoryFile();
      memoryFiles.delete(from);
      memoryFiles.set(to, file);
    },
  },
  async connect(name, key) {
    return (await memoryEngine()).open(name, key);
  },
  async exportEncrypted(name, target, key) {
    memoryFiles.set(target, memoryFiles.get(name)?.copy() ?? new MemoryFile());
    await (await memoryEngine()).encrypt(target, key);
  },
});
