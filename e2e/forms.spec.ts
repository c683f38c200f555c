import { expect, type Page } from '@playwright/test';

import { hireBen, leaveFor, pressBack, startShop, test, unlock } from './shop';

const field = (page: Page, name: string) => page.getByLabel(name, { exact: true });
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

test('a half-filled form asks before it is left, whichever way', async ({ page }, { project }) => {
  const phone = project.name === 'phone';
  await startShop(page);
  await page.goto('/online/suppliers');
  await unlock(page);
  await button(page, 'Add supplier').click();
  await field(page, 'Supplier name').fill('Mercury');
  await field(page, 'Phone').fill('0917');

  const question = page.getByRole('dialog', { name: 'Discard unsaved changes?' });
  const ways = {
    menu: () => button(page, 'Dashboard').click(),
    back: () => pressBack(page),
    arrow: () => button(page, phone ? 'Back' : 'Cancel').click(),
  };
  for (const leave of Object.values(ways)) {
    await leave();
    await expect(question).toBeVisible();
    await button(page, 'Keep editing').click();
    await expect(question).toBeHidden();
    await expect(field(page, 'Supplier name')).toHaveValue('Mercury');
    await expect(field(page, 'Phone')).toHaveValue('0917');
    await expect(page).toHaveURL('/online/supplier-form');
  }
  await ways.back();
  await button(page, 'Discard and leave').click();
  await expect(page.getByText('No suppliers yet')).toBeVisible();
  await expect(page).toHaveURL('/online/suppliers');

  // Nothing is left of it, and nothing is asked without a reason.
  await button(page, 'Add supplier').click();
  await expect(field(page, 'Supplier name')).toHaveValue('');
  await ways.menu();
  await expect(page).toHaveURL('/online/dashboard');
});

test('typed work outlives a lock for whoever typed it, and for nobody else', async ({ page }) => {
  await page.clock.install();
  await startShop(page);
  const ben = await hireBen(page);
  await page.goto('/online/suppliers');
  await unlock(page);
  await button(page, 'Add supplier').click();
  await field(page, 'Supplier name').fill('Mercury');
  await leaveFor(page, '05:01');
  await unlock(page);
  await expect(field(page, 'Supplier name')).toHaveValue('Mercury');
  await expect(page).toHaveURL('/online/supplier-form');
  await leaveFor(page, '05:01');
  await unlock(page, ben);
  await expect(page).toHaveURL('/online/dashboard');
  await leaveFor(page, '05:01');
  await unlock(page);
  await expect(page).toHaveURL('/online/dashboard');

  // In a sheet, it opens the sheet again.
  await page.goto('/online/price-levels');
  await unlock(page);
  await button(page, 'Open Wholesale').click();
  await button(page, 'Edit').click();
  const sheet = page.getByRole('dialog', { name: 'Edit price level' });
  await sheet.getByLabel('Code').fill('dlr');
  await leaveFor(page, '05:01');
  await unlock(page);
  await expect(sheet.getByLabel('Code')).toHaveValue('DLR');
  await expect(sheet.getByLabel('Name', { exact: true })).toHaveValue('Wholesale');
  await sheet.getByRole('button', { name: 'Close' }).click();
  await button(page, 'Keep editing').click();
  await button(page, 'Save').click();
  await expect(page.getByText('Price level updated')).toBeVisible();
  await expect(sheet).toBeHidden();
});
