import { expect, test, vi } from 'vitest';

import { removeOldExports } from './backupFiles.ts';
import { shareTextFile } from './shareTextFile.ts';

const files = vi.hoisted(() => new Set<string>());

vi.mock('expo-file-system', () => {
  class Place {
    uri: string;
    constructor(...path: (string | Place)[]) {
      this.uri = path.map((piece) => (typeof piece === 'string' ? piece : piece.uri)).join('/');
    }
    get exists() {
      return [...files].some((file) => file.startsWith(this.uri));
    }
    delete() {
      for (const file of files) if (file.startsWith(this.uri)) files.delete(file);
    }
  }
  class Directory extends Place {
    create() {}
  }
  class File extends Place {
    create() {
      files.add(this.uri);
    }
    write() {}
  }
  return { Directory, File, FileMode: {}, Paths: { cache: 'cache' } };
});
vi.mock('./backupFiles', () => vi.importActual('./backupFiles.ts'));
vi.mock('expo-sharing', () => ({ isAvailableAsync: async () => false }));

test('nothing that was shared, printed or picked outlives the next start', async () => {
  for (const file of ['cache/Print/statement.pdf', 'cache/DocumentPicker/customers.csv', 'cache/kept']) files.add(file);
  await shareTextFile('recall.csv', 'Ana', 'text/csv', 'Recall');
  expect(files).toContain('cache/exports/recall.csv');
  await removeOldExports();
  expect([...files]).toEqual(['cache/kept']);
});
