import { expect } from '@playwright/test';

import { startShop, test } from './shop';

const CSV = ['name,barcode,selling_price,cost_price', 'Soap,4800000000125,20,15', 'Salt,,"1,250.50",1000'];

test('a new owner fills the shelf, sells a box and finds the sale in the figures', async ({ page, viewport }) => {
  test.slow();
  const phone = (viewport?.width ?? 0) < 768;
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
  const field = (name: string) => page.getByLabel(name, { exact: true });
  const sheet = page.getByRole('dialog');
  /** A tablet shows it beside every screen, a phone behind a tab. */
  const toInventory = () => (phone ? button('Inventory').click() : Promise.resolve());
  await startShop(page);

  await button('Inventory').click();
  await button('Suppliers').click();
  await button('Add supplier').click();
  await field('Supplier name').fill('Mercury');
  await button('Create Supplier').click();
  await expect(page.getByText('1 supplier', { exact: true })).toBeVisible();

  await toInventory();
  await button('Products').click();
  await button('Categories').click();
  await button('Add').click();
  await field('Name').fill('Medicines');
  await button('Save').click();
  await expect(page.getByText('1 category')).toBeVisible();

  await toInventory();
  await button('Products').last().click();
  await button('Add product').click();
  await field('Product name').fill('Paracetamol');
  await button('Category: No category').click();
  await sheet.getByText('Medicines').click();
  await page.getByRole('radio', { name: 'Yes, in packs' }).click();
  await button(/^Pack unit/).click();
  await sheet.getByText('Box', { exact: true }).click();
  await field('Units per pack').fill('24');
  await page.getByRole('switch', { name: 'Track lot & expiry' }).click();
  await field('Cost').fill('8');
  await field('Markup percent').fill('50');
  await expect(field('Retail price')).toHaveValue('12.00');
  await field('Wholesale price').fill('11');
  await button('Create Product').click();
  await expect(page.getByText('1 Box = 24 pc')).toBeVisible();

  await page.goBack();
  await button('Import').click();
  const chooser = page.waitForEvent('filechooser');
  await button('Choose file').click();
  await (await chooser).setFiles({ name: 'products.csv', mimeType: 'text/csv', buffer: Buffer.from(CSV.join('\r\n')) });
  await sheet.getByRole('button', { name: 'Import' }).click();
  await expect(sheet).toContainText('2 created');
  await button('Done').click();
  await expect(page.getByText('Showing 3 of 3')).toBeVisible();

  await button('Dashboard').click();
  await button('Receive Stock').click();
  await button('Receive stock').click();
  await button('Supplier: No supplier').click();
  await sheet.getByRole('button', { name: 'Mercury' }).click();
  await field('Search products to add').fill('para');
  await button(/^Paracetamol/).click();
  await button('Receive as pc, tap to change').click();
  await field('Quantity of Paracetamol').fill('3');
  await field('Unit cost of Paracetamol').fill('240');
  await field('Lot number of Paracetamol').fill('L-1');
  await page.getByRole('textbox', { name: 'Expiry date' }).fill('12312099');
  await button('Edit selling prices').click();
  await field('Retail new price').fill('15');
  await field('Wholesale new price').fill('13');
  await button('Save new prices').click();
  await button('Receive now').click();
  await expect(button('Open GR-000001')).toContainText('₱720.00');

  await toInventory();
  await button('Stock Levels').click();
  await expect(button('Open Paracetamol')).toContainText('72');

  await button('Dashboard').click();
  await button('New Sale').click();
  await field('Opening cash').fill('500');
  await button('Open shift').click();
  await button(/^Paracetamol/).click();
  if (phone) await button(/^Review sale/).click();
  await button('Sold per pc, tap to switch unit').click();
  await button('Charge 360.00').click();
  await button('Complete sale · 360.00').click();
  await button('Next sale').click();

  await page.goBack();
  await expect(page.getByText('avg ₱360.00 / sale')).toBeVisible();
  await button('Open SI-000001').click();
  await expect(sheet).toContainText('Paracetamol');
});
