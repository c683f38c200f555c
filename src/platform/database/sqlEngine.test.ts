import { expect, test, vi } from 'vitest';

import { sqlEngine } from './sqlEngine.ts';

const opened = vi.hoisted((): string[] => []);

vi.mock('@op-engineering/op-sqlite', () => ({
  open: ({ name }: { name: string }) => opened.push(name),
}));

vi.mock('expo-file-system', () => ({
  Directory: class {
    uri = 'file:///shop/SQLite/';
  },
  Paths: {},
  // An absent file, as Android describes it.
  File: class {
    exists = false;
    size = null;
    moveSync() {
      throw new Error('There is no such file.');
    }
  },
}));

test('on a new Android device the database is created', async () => {
  await sqlEngine.open('shop.db', null);
  expect(opened).toEqual(['shop.db']);
});
