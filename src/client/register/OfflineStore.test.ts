import { expect, test } from 'vitest';

import { MemoryFile, memoryFiles } from '@/platform/database/memoryFiles';

import { OfflineKeys, OfflineStore, openTerminalDb, renewTerminalDb } from './OfflineStore';

const PAGE = 4096;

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
  const sale = { workspace: 'shop', branchId: 'main', payloadJson: '{}', totalAmount: 5 };
  for (const idempotencyKey of ['first', 'second']) await store.enqueue({ ...sale, idempotencyKey });
  await db.close();

  const whole = memoryFiles.get(name) ?? new MemoryFile();
  const kept = [];
  for (let at = 5; at < whole.size; at += PAGE) {
    const damaged = whole.copy();
    damaged.write(Uint8Array.of(1, 2, 3), at);
    memoryFiles.set(name, damaged);
    const before = await openTerminalDb(name).catch(() => null);
    const saved = before ? await (await OfflineStore.open(before)).readWhatIsLeft() : [];
    await before?.close();

    await renewTerminalDb(saved, name);
    const renewed = await openTerminalDb(name);
    const next = await OfflineStore.open(renewed);
    kept.push([(await next.listQueued('shop')).length, await next.getValue('printer_profile')]);
    expect(await next.getValue(OfflineKeys.catalogBranchId)).toBeNull();
    expect(await next.enqueue({ ...sale, idempotencyKey: 'next' })).toMatchObject({ isNew: true });
    await renewed.close();
  }
  const [head, ...others] = kept;
  expect(head).toEqual([0, null]);
  expect(others.filter(([sales, printer]) => sales === 2 && printer === 'A4').length).toBeGreaterThan(20);
  expect(others.filter(([sales, printer]) => sales !== 2 && printer !== 'A4')).toEqual([]);
});
