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
