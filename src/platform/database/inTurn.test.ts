import { afterEach, beforeEach, expect, test } from 'vitest';

import type { SqlConnection } from './driver';
import { inTurn } from './inTurn';
import { memoryFiles } from './memoryFiles';
import { sqlEngine } from './sqlEngine';

let connection: SqlConnection;

beforeEach(async () => {
  connection = await sqlEngine.open('turns.db', null);
  await connection.exec('PRAGMA max_page_count = 20; CREATE TABLE notes (text TEXT UNIQUE); BEGIN');
});
afterEach(async () => {
  await connection.close();
  memoryFiles.delete('turns.db');
});

test.each([
  ['a full disk stops what is on its way', 'x'.repeat(500_000), []],
  ['a broken constraint stops its own statement alone', 'first', ['first', 'last']],
])('%s', async (_, second, kept) => {
  const tx = inTurn(connection);
  const texts = ['first', second, 'last'];
  await Promise.allSettled(texts.map((text) => tx.run('INSERT INTO notes VALUES (?)', [text])));
  const rows = await connection.all('SELECT text FROM notes ORDER BY rowid');
  expect(rows).toEqual(kept.map((text) => ({ text })));
});
