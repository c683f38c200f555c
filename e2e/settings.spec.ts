import { expect } from '@playwright/test';

import { countPrintedFrames, openPrinter, openSettingsPage } from './printer';
import { openPage, startShop, test } from './shop';

test('what an owner saves of the shop stands on the next screen and the next receipt', async ({ page, viewport }) => {
  test.slow();
  const phone = (viewport?.width ?? 0) < 900;
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
  const open = (path: string) => openPage(page, path);
  const openSettings = async (name: string) => {
    await open('/online/settings');
    await openSettingsPage(page, name);
  };
  const save = async (notice: string) => {
    await button('Save changes').click();
    await expect(page.getByText(notice)).toBeVisible();
    await expect(page.getByText('All changes saved')).toBeVisible();
  };
  const choose = async (field: string, option: string) => {
    await button(new RegExp(`^${field}: `)).click();
    await page.getByRole('dialog').getByText(option, { exact: true }).click();
  };
  await countPrintedFrames(page);
  await startShop(page);
  await page.evaluate(async () => {
    const api = globalThis.shopApi;
    await api?.post('/products', { name: 'Haircut', type: 'service', selling_price: 112 });
  });
  await openPrinter(page);
  await page.getByRole('radio', { name: 'Full page (A4)' }).click();
  await save('Printer saved');

  await openSettings('Company profile');
  await page.getByLabel('Company name').fill(' B ');
  await page.getByLabel('Business email').fill('ana@botika');
  await button('Save changes').click();
  await expect(page.getByText('Fix 2 fields to save')).toBeVisible();
  await expect(page.getByText('Enter the company name')).toBeVisible();
  // Typed settings wait while somebody looks something up on another page.
  await openSettings('About');
  await expect(page.getByText('Maria Santos').last()).toBeVisible();
  await openSettings('Company profile');
  await expect(page.getByLabel('Business email')).toHaveValue('ana@botika');
  await page.getByLabel('Business email').fill('ana@botika.ph ');
  await page.getByLabel('Company name').fill(' Botika Ana ');
  await page.getByLabel('Street address').fill('12 Rizal Street');
  await page.getByLabel('TIN (tax ID number)').fill('123-456-789-000');
  await page.getByRole('switch', { name: 'Charge VAT' }).click();
  await page.getByRole('switch', { name: 'VAT-registered' }).click();
  await save('Company profile saved');
  await expect(page.getByLabel('Company name')).toHaveValue('Botika Ana');

  await openSettings('Branding');
  const chooser = page.waitForEvent('filechooser');
  await button('Choose file').click();
  await (await chooser).setFiles('assets/icon.png');
  await expect(page.getByText('Logo updated')).toBeVisible();
  const logo = page.getByRole('img', { name: 'Company logo' });
  await expect(logo).toBeVisible();

  await openSettings('Preferences');
  await choose('Currency', 'USD');
  await choose('Date format', 'DD/MM/YYYY');
  await page.getByLabel('Low stock alert').fill('090');
  await save('Preferences saved');
  await expect(page.getByLabel('Low stock alert')).toHaveValue('90');
  // The list below this page was drawn with the old currency sign.
  if (phone) await button('Back').click();
  if (phone) await expect(page.getByText(/ per \$1 /)).toBeVisible();
  await openSettingsPage(page, 'Loyalty points');
  await expect(page.getByLabel('Points per $1 spent')).toBeVisible();

  await openSettings('Printouts');
  await page.getByLabel('Receipt footer').fill('Salamat po!');
  await save('Printout settings saved');
  if (!phone) {
    // Turned upright and back.
    await page.setViewportSize({ width: 800, height: 1280 });
    await expect(page.getByText('THIS DEVICE')).toBeVisible();
    await page.setViewportSize({ width: 1280, height: 800 });
    await expect(page.getByLabel('Receipt footer')).toBeVisible();
  }

  await open('/online/dashboard');
  await expect(page.getByText(/^Botika Ana$/i).first()).toBeVisible();

  await open('/online');
  await page.getByLabel('Opening cash').fill('1000');
  await button('Open shift').click();
  await button(/^Haircut/).click();
  if (phone) await button(/^Review sale/).click();
  await button('Add discount').click();
  await button(/Senior Citizen/).click();
  await page.getByLabel('ID number').fill('SC-1234');
  await button('Continue').click();
  // VAT is taken off first: 112 without VAT is 100.
  await button('Charge 80.00').click();
  await button('Complete sale · 80.00').click();
  await button('Print receipt').click();
  const receipt = page.frameLocator('iframe').locator('body');
  await expect(receipt).toContainText(/Botika Ana\s+12 Rizal Street/);
  await expect(receipt).toContainText('TIN 123-456-789-000');
  await expect(receipt).toContainText('Salamat po!');
  const today = new Intl.DateTimeFormat('en-GB').format(new Date());
  await expect(receipt).toContainText(`DATE ${today}`);
  await expect(receipt.locator('img')).toHaveAttribute('src', /^data:image\/png/);
  await button('Next sale').click();

  await openSettings('Branding');
  await button('Remove logo').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Remove', exact: true }).click();
  await expect(page.getByText('Logo removed')).toBeVisible();
  await expect(page.getByText('No logo uploaded')).toBeVisible();
  await expect(logo).toHaveCount(0);
});
