/*
 * Damages, one after another, the log, the database file, the stored keys and the whole database
 * of one shop, and checks after each what the app says and whether a backup made at the start
 * brings the product back. One page and one shop go through the whole test, so each damage needs
 * the shop that the step before it left whole. spoil and leaveApp work from a page outside the
 * app, while productsOf asks the running app what survived. The last damage is answered by erasing
 * instead of restoring, which must end in a shop without products.
 */
import { expect, type Page } from '@playwright/test';

import { openPrinter } from './printer';
import { button, keepRecoveryCode, startShop, test, unlock } from './shop';

const DATABASE = 'quorvel-mirelund.db';
const PLACE = ['device-databases', DATABASE];
/** Where the content of the browser's files begins. */
const HEAD = 4096;

test('whatever happens to the files of a shop is told, and its backup brings it back', async ({ page }, testInfo) => {
  test.slow();
  const backup = testInfo.outputPath('backup.json');
  await startShop(page);
  // Soap is the only product, so a list of names is enough to tell the shop of the backup,
  // ['Soap'], from an empty one, [].
  await page.evaluate(() => shopApi?.post('/products', { name: 'Soap', type: 'service', selling_price: 10 }));
  await page.goto('/online/settings/backup');
  await unlock(page);
  // The wait starts before the click, since a download that begins during the click would
  // otherwise be missed; the file chooser below keeps the same order.
  const download = page.waitForEvent('download');
  await button(page, 'Export backup').click();
  await (await download).saveAs(backup);
  const restore = async () => {
    const chooser = page.waitForEvent('filechooser');
    await button(page, 'Restore from backup').click();
    await (await chooser).setFiles(backup);
    await expect(page.getByText('The backup of “Corner Store” was made on')).toBeVisible();
    await button(page, 'Restore').click();
    await expect(page.getByText('Restore complete.')).toBeVisible();
    // The code on paper may not be that of the backup.
    await Promise.all([unlock(page), keepRecoveryCode(page)]);
    expect(await productsOf(page)).toEqual(['Soap']);
  };

  // Since the last PIN, all that SQLite's log holds is in the database too.
  for (const place of [5, HEAD + 5]) {
    // Place 5 lies in the path that the browser's head begins with, so spoil could not find this
    // file by name again: the second round needs a log that the app has made anew. Place 4101 lies
    // in the log's own first bytes.
    await spoil(page, `${DATABASE}-wal`, place);
    await page.goto('/');
    await unlock(page);
    expect(await productsOf(page)).toEqual(['Soap']);
  }

  await spoil(page, DATABASE, HEAD + 5);
  await page.goto('/');
  await expect(page.getByText('cannot be unlocked with the stored key')).toBeVisible();
  await restore();

  await leaveApp(page);
  // An open connection would hold up this deletion, so the app is left first. The database files
  // stay as they are, yet the app shows the same message as for a damaged one.
  await page.evaluate(() => indexedDB.deleteDatabase('secure-store'));
  await page.goto('/');
  await expect(page.getByText('cannot be unlocked with the stored key')).toBeVisible();
  await restore();

  // The register's own database has lost its key too.
  await openPrinter(page);
  await page.getByRole('radio', { name: 'Full page (A4)' }).click();
  await button(page, 'Save changes').click();
  await expect(page.getByText('Printer saved')).toBeVisible();

  await leaveApp(page);
  await page.evaluate(async ([folder = '', name = '']) => {
    const root = await navigator.storage.getDirectory();
    // The entry with the database's name is itself a folder, the one that spoil searches, so it
    // goes only with recursive.
    await (await root.getDirectoryHandle(folder)).removeEntry(name, { recursive: true });
  }, PLACE);
  await page.goto('/');
  await expect(page.getByText('A shop was kept on this device, but its data is gone.')).toBeVisible();
  await restore();

  await spoil(page, DATABASE, HEAD + 5);
  await page.goto('/');
  await button(page, 'Erase this device').click();
  await button(page, 'Erase everything').click();
  await expect(page.getByText('How will this device be used?')).toBeVisible();
  await startShop(page, { isThere: true });
  expect(await productsOf(page)).toEqual([]);
});

async function productsOf(page: Page): Promise<string[]> {
  return page.evaluate(async () => {
    const { data } = (await shopApi?.get<{ data: { name: string }[] }>('/products')) ?? {};
    return (data?.data ?? []).map(({ name }) => name);
  });
}

/** To a page of the same origin that has no hold on the files. */
async function leaveApp(page: Page): Promise<void> {
  await page.goto('/favicon.ico');
}

/** Changes three bytes of one of SQLite's files, counted from the head that the browser's file begins with. */
async function spoil(page: Page, name: string, at: number): Promise<void> {
  await leaveApp(page);
  const spoilt = await page.evaluate(
    async ({ place, wanted, from }) => {
      let folder = await navigator.storage.getDirectory();
      for (const part of place) folder = await folder.getDirectoryHandle(part);
      for await (const entry of folder.values()) {
        if (entry.kind !== 'file') continue;
        const head = await (await entry.getFile()).slice(0, 512).text();
        // The files are told apart by the path at their start, which ends at the first zero byte,
        // for example “/quorvel-mirelund.db-wal”.
        if (head.split('\0')[0] !== `/${wanted}`) continue;
        // Without keepExistingData the writer would start from an empty file, and far more than
        // three bytes would be lost.
        const writer = await entry.createWritable({ keepExistingData: true });
        await writer.write({ type: 'write', position: from, data: new Uint8Array([1, 2, 3]) });
        // The changes reach the file itself only on closing.
        await writer.close();
        return true;
      }
      return false;
    },
    { place: PLACE, wanted: name, from: at },
  );
  // Without a match nothing was damaged, and the checks that follow would prove nothing.
  expect(spoilt).toBe(true);
}
