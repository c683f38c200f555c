import { expect, test } from 'vitest';

import { OfflineStore, openTerminalDb } from './OfflineStore';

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
