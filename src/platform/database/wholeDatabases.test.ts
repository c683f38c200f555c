import { expect, test } from 'vitest';

import { memoryFiles } from './memoryFiles';
import { sqlEngine } from './sqlEngine';

const DB = 'copied.db';
/** A page in the log, with its head. */
const FRAME = 4120;

test('once the last change was copied into the database, a damaged log can not bring back half of the old data', async () => {
  // Without a key, because this engine would encrypt each copied page anew. Android copies it as it is.
  const db = await sqlEngine.open(DB, null);
  await db.exec(`PRAGMA journal_mode = WAL; CREATE TABLE notes (change INTEGER, text TEXT);
    INSERT INTO notes WITH RECURSIVE n (i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 100)
      SELECT 0, printf('%300d', i) FROM n;
    UPDATE notes SET change = 5; UPDATE notes SET change = 6; PRAGMA wal_checkpoint(PASSIVE)`);
  const left = [DB, `${DB}-wal`].map((name) => [name, memoryFiles.get(name)?.copy()] as const);
  await db.close();

  for (const back of [2, 4]) {
    for (const [name, file] of left) if (file) memoryFiles.set(name, file.copy());
    const log = memoryFiles.get(`${DB}-wal`);
    log?.write(new Uint8Array([1, 2, 3]), log.size - back * FRAME + 3000);
    const damaged = await sqlEngine.open(DB, null);
    expect(await sqlEngine.mend(DB, damaged)).toBe(true);
    await damaged.close();
    const mended = await sqlEngine.open(DB, null);
    expect(await mended.all('SELECT DISTINCT change FROM notes')).toEqual([{ change: 6 }]);
    await mended.close();
  }
});
