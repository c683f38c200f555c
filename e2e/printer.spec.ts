import { expect } from '@playwright/test';

import { sellOnCredit } from './account';
import { countPrintedFrames, openPrinter } from './printer';
import { button, startShop, test, unlock } from './shop';

test('the receipt printer is set up, tested and kept', async ({ page }) => {
  await countPrintedFrames(page);
  await startShop(page);
  await openPrinter(page);

  // A printer with a mistake in its settings neither prints nor can be saved.
  const address = page.getByRole('textbox', { name: 'Printer IP address' });
  const port = page.getByRole('textbox', { name: 'Port' });
  const testPrint = page.getByRole('button', { name: 'Print test slip' });
  await testPrint.click();
  await expect(page.getByText('Enter the printer IP address, e.g. 192.168.1.50')).toBeVisible();
  await address.fill('192.168.1.50 ');
  await port.fill('9100a');
  await expect(port).toHaveValue('9100');
  await port.fill('');
  await expect(page.getByText('Port 1 to 65535')).toBeVisible();
  await expect(page.getByText('Fix 1 field to save')).toBeVisible();
  await page.getByRole('button', { name: 'Save changes' }).click();
  await expect(page.getByText('Printer saved')).toBeHidden();
  await port.fill('9101');
  await page.getByRole('button', { name: 'Save changes' }).click();
  await expect(page.getByText('Printer saved')).toBeVisible();
  await expect(page.getByText('All changes saved')).toBeVisible();

  // Settings that were typed but not saved are kept as a draft while the app runs.
  await address.fill('till-2.local');
  if (await page.getByRole('button', { name: 'Back' }).isVisible()) {
    await page.getByRole('button', { name: 'Back' }).click();
    await expect(page.getByText('Unsaved')).toBeVisible();
    await page.getByRole('button', { name: 'Receipt printer. Network · 192.168.1.50 · 58 mm' }).click();
  }
  await expect(address).toHaveValue('till-2.local');
  await page.getByRole('button', { name: 'Discard' }).click();
  await expect(address).toHaveValue('192.168.1.50');

  // A browser can't reach a receipt printer, and prints pages instead.
  await testPrint.click();
  await expect(page.getByText('Printing over the network needs the Android app.')).toBeVisible();
  await page.getByRole('radio', { name: 'Full page (A4)' }).click();
  await testPrint.click();
  await expect(page.getByText('Test slip sent')).toBeVisible();
  await expect(page.frameLocator('iframe').getByText('Printer test', { exact: true })).toBeAttached();
  expect(await page.evaluate(() => globalThis.printedFrames)).toBe(1);

  await page.reload();
  await unlock(page);
  await openPrinter(page);
  await expect(page.getByRole('radio', { name: 'Full page (A4)' })).toBeChecked();
  await page.getByRole('radio', { name: 'Thermal receipt' }).click();
  await expect(port).toHaveValue('9101');

  // Documents for customers don't look for the printer whose address is kept.
  await sellOnCredit(page, 'Aling Nena', [100]);
  const order = await page.evaluate(async () => (await shopApi!.get('/orders')).data.data[0].id);
  await page.goto(`/online/order/${order}`);
  await unlock(page);
  await button(page, 'Print').click();
  await button(page, 'Print delivery receipt').click();
  await expect(page.frameLocator('iframe').getByText('DELIVER TO')).toBeAttached();
});
