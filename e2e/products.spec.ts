import { expect, type Page } from '@playwright/test';

import { button, holdBack, leaveFor, openPage, startShop, test, unlock } from './shop';

const field = (page: Page, name: string) => page.getByLabel(name, { exact: true });

async function importCsv(page: Page, lines: readonly string[]) {
  const chooser = page.waitForEvent('filechooser');
  await button(page, 'Choose file').click();
  const buffer = Buffer.from(lines.join('\r\n'));
  await (await chooser).setFiles({ name: 'products.csv', mimeType: 'text/csv', buffer });
}

test('an owner enters products one after the other, and changes one', async ({ page }) => {
  await startShop(page);
  await page.goto('/online/products/categories');
  await unlock(page);
  await button(page, 'Add').click();
  await field(page, 'Name').fill('Medicines');
  await button(page, 'Save').click();
  await expect(page.getByText('1 category')).toBeVisible();

  await page.goto('/online/products');
  await unlock(page);
  await button(page, 'Add product').click();
  await button(page, 'Create Product').click();
  await expect(page.getByText('3 to fix: product name, cost price, selling price')).toBeVisible();

  await field(page, 'Product name').fill('Paracetamol 500mg Tablet');
  await page.getByRole('button', { name: 'Category: No category' }).click();
  await page.getByRole('dialog').getByText('Medicines').click();
  await page.getByRole('radio', { name: 'Yes, in packs' }).click();
  await page.getByRole('button', { name: /^Pack unit/ }).click();
  await page.getByRole('dialog').getByText('Box', { exact: true }).click();
  await field(page, 'Units per pack').fill('24');
  await expect(page.getByText('Receiving 1 Box adds 24 pcs to stock')).toBeVisible();
  await page.getByRole('switch', { name: 'Track lot & expiry' }).click();
  await field(page, 'Cost').fill('1,000');
  await expect(field(page, 'Selling price')).toHaveValue('1250.00');
  await field(page, 'Selling price').fill('1,100');
  await expect(field(page, 'Markup percent')).toHaveValue('10');
  await field(page, 'Wholesale price').fill('1,050');
  // The shop charges none.
  await expect(page.getByText('12% VAT')).toHaveCount(0);
  await button(page, 'Save & add another').click();
  await expect(page.getByText('“Paracetamol 500mg Tablet” saved — ready for the next one')).toBeVisible();

  await expect(field(page, 'Product name')).toBeFocused();
  await field(page, 'Product name').fill('paracetamol 500MG tablet ');
  await expect(page.getByText('already exists — names must be unique.')).toBeVisible();
  await field(page, 'Product name').fill('Cetirizine 10mg Tablet');
  await field(page, 'Cost').fill('10');
  await expect(field(page, 'Selling price')).toHaveValue('11.00');
  await button(page, 'Create Product').dblclick();
  await expect(page.getByText('1 Box = 24 pc')).toBeVisible();

  await button(page, 'Edit').click();
  await expect(field(page, 'Markup percent')).toHaveValue('10');
  await field(page, 'Cost').fill('8');
  await expect(field(page, 'Selling price')).toHaveValue('11');
  await button(page, 'Save Changes').click();
  await expect(page.getByText('Product updated')).toBeVisible();
  await expect(page.getByText('Cost: ₱8.00')).toBeVisible();
  await page.getByRole('tab', { name: 'Inventory' }).click();
  await expect(page.getByText('0 avail')).toBeVisible();
  await expect(page.getByText('Out of stock').filter({ visible: true })).toHaveCount(2);
  await page.goBack();
  await expect(page.getByText('Showing 2 of 2')).toBeVisible();
});

test('a messy price list comes in, and products are merged and deleted', async ({ page }) => {
  await startShop(page);
  await page.goto('/online/products');
  await unlock(page);
  await button(page, 'Import').click();
  await importCsv(page, ['name,selling_price', 'Soap,ten', 'Salt,5', ',7']);
  await expect(page.getByText('2 products found')).toBeVisible();
  await expect(page.getByText('1 row without a name is left out of this list.')).toBeVisible();
  await button(page, 'Import').click();
  await expect(page.getByText('Row 2: selling_price — The selling price field must be a number.')).toBeVisible();
  await button(page, 'Try again').click();

  const rows = Array.from({ length: 30 }, (_, index) => `Item ${String(index).padStart(2, '0')},,${index}`);
  await importCsv(page, ['\uFEFF Name ,SKU,Selling Price', '', '"Rice, ""white""",R-1,"1,250.50"', ' ,,', ...rows]);
  await expect(page.getByText('31 products found')).toBeVisible();
  await button(page, 'Import').click();
  await expect(page.getByText('31 created · 0 matched')).toBeVisible();
  await button(page, 'Done').click();

  // One on each page.
  const choose = (name: string) => button(page, `Open ${name}`).click({ delay: 700 });
  await choose('Item 03');
  await button(page, 'Next').click();
  await button(page, 'Open Item 21').click();
  await expect(page.getByText('2 selected')).toBeVisible();
  await button(page, 'Merge').click();
  await page.getByRole('dialog').getByText('Item 21').click();
  await expect(page.getByText('1 product will be merged into “Item 21” and removed.')).toBeVisible();
  await page.getByRole('dialog').getByRole('button', { name: 'Merge' }).click();
  await expect(page.getByText('1 product merged')).toBeVisible();
  await expect(page.getByText('Showing 10 of 30')).toBeVisible();
  await expect(button(page, 'Open Item 21')).toBeVisible();

  await page
    .getByRole('main')
    .getByPlaceholder(/^Search/)
    .fill('r-1');
  await expect(page.getByText('Showing 1 of 1')).toBeVisible();
  await expect(page.getByText('₱1,250.50')).toBeVisible();
  await choose('Rice, "white"');
  await button(page, 'Delete').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await expect(page.getByText('1 deleted')).toBeVisible();
  await expect(page.getByText('No matches')).toBeVisible();
});

test('an import tells how it ended, also if its sheet was closed by then', async ({ page }) => {
  await page.clock.install();
  await startShop(page);
  const start = async (lines: readonly string[]) => {
    await openPage(page, '/online/products');
    await button(page, 'Import').click();
    await importCsv(page, lines);
    await expect(page.getByText('1 product found')).toBeVisible();
    const end = await holdBack(page, '/products/import');
    const run = page.getByRole('dialog').getByRole('button', { name: 'Import' });
    await run.click();
    await expect(run).toBeDisabled();
    return end;
  };
  const endRefused = await start(['name,selling_price', 'Soap,ten']);
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await endRefused();
  await expect(page.getByRole('alert')).toContainText(
    'Row 2: selling_price — The selling price field must be a number.',
  );

  // A lock closes the sheet, too, and nobody may have looked at it before.
  for (const endsLocked of [true, false]) {
    const end = await start(['name,selling_price,Wholesale', 'Soap,10,9']);
    if (!endsLocked) {
      await end();
      await expect(page.getByRole('dialog')).toContainText('Imported 1 products.');
    }
    await leaveFor(page, '05:01');
    if (endsLocked) await end();
    await unlock(page);
    const notice = page.getByRole('status').filter({ hasText: 'Imported 1 products.' });
    await expect(notice).toContainText('Wholesale — Not read');
    await page.clock.fastForward(11_000);
  }
});

test('prices that were changed while the clock stood in 2010 are on the register once it is right', async ({
  page,
}) => {
  await startShop(page);
  await page.evaluate(async () => {
    for (const name of ['Salt', 'Soap']) {
      await shopApi?.post('/products', { name, sku: name, type: 'service', cost_price: 1, selling_price: 10 });
    }
    await shopApi?.post('/pos/sessions/open', { terminal_id: 'local-terminal', opening_cash: 0 });
  });
  // What was created a moment ago is read again anyway.
  const today = Date.now() + 60 * 60_000;
  await page.clock.setSystemTime(today);
  await openPage(page, '/online');
  await expect(button(page, /^Soap.*10\.00/)).toBeVisible();
  const setRight = async () => {
    // Answered behind what the register asks for by itself: nobody sets a clock that fast.
    await page.evaluate(() => shopApi?.get('/pos/products/sync', { params: { ids: ['none'] } }));
    await page.clock.setSystemTime(today);
  };

  await openPage(page, '/online/products');
  await button(page, 'Open Soap').click();
  await button(page, 'Edit').first().click();
  await field(page, 'Selling price').fill('77');
  await page.clock.setSystemTime('2010-01-01T08:00:00+08:00');
  await button(page, 'Save Changes').click();
  await expect(page.getByText('Product updated')).toBeVisible();
  await setRight();
  await openPage(page, '/online');
  await expect(button(page, /^Soap.*77\.00/)).toBeVisible();

  await openPage(page, '/online/products');
  await button(page, 'Import').click();
  await importCsv(page, ['name,sku,selling_price', 'Salt,Salt,88']);
  await page.clock.setSystemTime('2010-01-01T08:00:00+08:00');
  await page.getByRole('dialog').getByRole('button', { name: 'Import' }).click();
  await expect(page.getByText('0 created · 1 matched')).toBeVisible();
  await setRight();
  await openPage(page, '/online');
  await expect(button(page, /^Salt.*88\.00/)).toBeVisible();
});
