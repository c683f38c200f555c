import { expect, test, vi } from 'vitest';

import { getOfflineStack } from '@/client/register/offlineStack';
import { OfflineStore } from '@/client/register/OfflineStore';
import { DEFAULT_PRINTER_PROFILE, readPrinterProfile, savePrinterProfile } from '@/client/settings/printerProfile';
import { REPLACED_KV } from '@/devicedb/backup/dataTables';
import { setKv } from '@/devicedb/kv';
import { openShop } from '@/testing/shop';

import { settleReplacement } from './settleReplacement';

test('the first start after a restore leaves the terminal its printer alone, and one that fails leaves it to the next', async () => {
  const { store } = await getOfflineStack();
  // Other tests sell on the same device.
  await store.forgetShop();
  await store.changeRows('catalog_products', { rows: [{ id: 'tea' }], values: { catalog_cursor: 'yesterday' } });
  await store.changeRows('discount_types_rows', { rows: [{ id: 'dented' }] });
  await savePrinterProfile(store, { ...DEFAULT_PRINTER_PROFILE, format: 'a4' });
  const left = async () => [
    ...(await store.loadAllRows('catalog_products')),
    ...(await store.loadAllRows('discount_types_rows')),
    await store.getValue('catalog_cursor'),
  ];
  const shop = await openShop();
  const { db } = shop;
  expect(await settleReplacement(db)).toBe(false);

  await setKv(db, REPLACED_KV, 'restore');
  vi.spyOn(OfflineStore.prototype, 'forgetShop').mockRejectedValueOnce(new Error('database or disk is full'));
  expect(await settleReplacement(db)).toBe(true);
  expect(await left()).toHaveLength(3);
  expect(await settleReplacement(db)).toBe(true);
  expect(await left()).toEqual([null]);
  expect(await readPrinterProfile(store)).toMatchObject({ format: 'a4' });
  expect(await settleReplacement(db)).toBe(false);
  await shop.close();
});
