import { afterEach, expect, test, vi } from 'vitest';

import { MemoryFile, memoryFiles } from '@/platform/database/memoryFiles';
import { sqlEngine } from '@/platform/database/sqlEngine';

import { OfflineKeys, OfflineStore, openTerminalDb, renewTerminalDb } from './OfflineStore';

const PAGE = 4096;

afterEach(() => vi.restoreAllMocks());

test('values outlive a restart', async () => {
  const store = await OfflineStore.open(await openTerminalDb());
  await store.setValue('printer_profile', '58');
  await store.setValue('printer_profile', '80');
  await store.setValue('session', '{}');
  await store.removeValue('session');
  await store.removeValue('session');
  const reopened = await OfflineStore.open(await openTerminalDb());
  expect(await reopened.getValue('printer_profile')).toBe('80');
  expect(await reopened.getValue('session')).toBeNull();
});

test('whichever block of its files a disk forgets after a sale, no sale is missing', async () => {
  const name = 'forgetful.db';
  const files = [name, `${name}-wal`];
  const copies = () => files.map((file) => memoryFiles.get(file)?.copy() ?? new MemoryFile());
  const db = await openTerminalDb(name);
  const store = await OfflineStore.open(db);
  const sell = async (key: string) => {
    const payloadJson = JSON.stringify('x'.repeat(5000));
    await store.enqueue({ workspace: 'shop', branchId: 'main', payloadJson, totalAmount: 5, idempotencyKey: key });
  };
  for (let n = 1; n < 10; n += 1) await sell(`${n}`);
  const before = copies();
  await sell('10');
  const after = copies();
  await db.close();

  let forgotten = 0;
  for (const [index, file] of files.entries()) {
    for (let at = 0; at < (after[index]?.size ?? 0); at += PAGE) {
      const block = new Uint8Array(PAGE);
      block.set(before[index]?.read(at, at + PAGE) ?? []);
      const written = after[index]?.read(at, at + PAGE) ?? new Uint8Array();
      if (written.every((byte, place) => byte === block[place])) continue;
      forgotten += 1;
      for (const [other, content] of after.entries()) memoryFiles.set(files[other] ?? '', content.copy());
      memoryFiles.get(file)?.write(block.subarray(0, written.length), at);
      const next = await openTerminalDb(name);
      expect(await next.all('PRAGMA integrity_check')).toEqual([{ integrity_check: 'ok' }]);
      expect(await (await OfflineStore.open(next)).listQueued('shop')).toHaveLength(10);
      await next.close();
    }
  }
  expect(forgotten).toBeGreaterThan(10);
});

test('wherever a database is damaged, a new one takes over what can still be read', async () => {
  const name = 'dropped.db';
  const db = await openTerminalDb(name);
  const store = await OfflineStore.open(db);
  const rows = Array.from({ length: 200 }, (_, n) => ({ id: `product ${n}`, text: 'x'.repeat(300) }));
  await store.changeRows('catalog_products', { rows, values: { [OfflineKeys.catalogBranchId]: 'main' } });
  await store.setValue('printer_profile', 'A4');
  const sale = { workspace: 'shop', branchId: 'main', payloadJson: JSON.stringify('x'.repeat(900)), totalAmount: 5 };
  for (let n = 0; n < 40; n += 1) await store.enqueue({ ...sale, idempotencyKey: `sale ${n}` });
  await db.close();
  endAtDamage();

  const whole = memoryFiles.get(name) ?? new MemoryFile();
  const kept = [];
  for (let at = 5; at < whole.size; at += PAGE) {
    const damaged = whole.copy();
    damaged.write(Uint8Array.of(1, 2, 3), at);
    memoryFiles.set(name, damaged);

    await renewTerminalDb(name);
    const renewed = await openTerminalDb(name);
    const next = await OfflineStore.open(renewed);
    kept.push({ sales: (await next.listQueued('shop')).length, printer: await next.getValue('printer_profile') });
    expect(await next.getValue(OfflineKeys.catalogBranchId)).toBeNull();
    expect(await next.enqueue({ ...sale, idempotencyKey: 'next' })).toMatchObject({ isNew: true });
    await renewed.close();
  }
  const [head, ...others] = kept;
  expect(head).toEqual({ sales: 0, printer: null });
  // Nobody can find the rows of a table without its first page.
  expect(others.filter(({ printer }) => printer !== 'A4')).toEqual([{ sales: 40, printer: null }]);
  expect(others.filter(({ sales }) => sales < 36)).toEqual([{ sales: 0, printer: 'A4' }]);
});

/** As on Android, where a connection that has met a damaged page reads nothing any more. */
function endAtDamage() {
  const open = sqlEngine.open.bind(sqlEngine);
  vi.spyOn(sqlEngine, 'open').mockImplementation(async (...file) => {
    const connection = await open(...file);
    const read = connection.all.bind(connection);
    let last: Promise<unknown> = Promise.resolve();
    connection.all = async <T>(...query: Parameters<typeof read>) => {
      await last;
      const rows = read<T>(...query);
      last = rows;
      return rows;
    };
    return connection;
  });
}
