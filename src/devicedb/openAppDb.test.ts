import { afterEach, expect, test, vi } from 'vitest';

import { MemoryVfs } from '@/platform/database/memoryFiles';
import { addProduct } from '@/testing/rows';

import { openAppDb } from './openAppDb';
import { openEncryptedDb } from './openEncryptedDb';
import { runMigrations } from './runMigrations';
import { seedReferenceData } from './seedReferenceData';

const FULL = 13;

afterEach(() => vi.restoreAllMocks());

test('a device without any free space can still open its shop', async () => {
  const db = await openAppDb('full.db');
  await runMigrations(db);
  await seedReferenceData(db);
  await db.replaceData(async (tx) => {
    for (let n = 0; n < 300; n += 1) await addProduct(tx, `soap ${n}`);
  });
  await db.close();
  // The next start would otherwise count the rows before anybody can sign in.
  const restored = await openEncryptedDb('full.db');
  expect(await restored.all("SELECT tbl FROM sqlite_stat1 WHERE tbl = 'products'")).not.toEqual([]);
  await restored.close();

  vi.spyOn(MemoryVfs.prototype, 'jWrite').mockReturnValue(FULL);
  const opened = await openAppDb('full.db');
  await runMigrations(opened);
  await seedReferenceData(opened);
  expect(await opened.all('SELECT count(*) AS count FROM products')).toEqual([{ count: 300 }]);
  await expect(opened.run("UPDATE products SET name = ''")).rejects.toThrow('database or disk is full');
  await opened.close();
});

test('a database that was closed touches no other that has been opened since', async () => {
  const closed = await openAppDb('closed.db');
  await closed.close();
  const next = await openAppDb('next.db');
  await next.exec('CREATE TABLE sales (id)');
  await expect(closed.run('DELETE FROM sales')).rejects.toThrow('The database is closed.');
  await expect(closed.all('SELECT * FROM sales')).rejects.toThrow('The database is closed.');
  await next.close();
});
