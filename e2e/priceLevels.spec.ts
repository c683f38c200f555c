import { expect } from '@playwright/test';

import { startShop, test, unlock } from './shop';

test('an owner makes, changes and deletes a price level, and learns why one is refused', async ({ page }) => {
  await startShop(page);
  await page.goto('/online/price-levels');
  await unlock(page);

  await page.getByRole('button', { name: 'Add level' }).click();
  const save = page.getByRole('button', { name: 'Save' });
  await expect(save).toBeDisabled();
  await page.getByLabel('Name', { exact: true }).fill('wholesale');
  await page.getByLabel('Code').fill('dlr');
  await page.getByLabel('Markup %').fill('1000.01');
  await expect(page.getByText('Markup must be between 0 and 1000.')).toBeVisible();
  await expect(save).toBeDisabled();
  await page.getByLabel('Markup %').fill('7.5');
  await page.getByLabel('Sort order').fill('1a2');
  await save.click();
  await expect(page.getByText('A price level named “wholesale” already exists.')).toBeVisible();
  await page.getByLabel('Name', { exact: true }).fill('Dealer');
  await save.click();
  await expect(page.getByText('Price level created')).toBeVisible();
  await expect(page.getByText('Showing 3 of 3 · inactive levels are hidden')).toBeVisible();

  await page.getByPlaceholder('Search price levels').fill(' DLR ');
  await expect(page.getByText('Showing 1 of 3 · inactive levels are hidden')).toBeVisible();
  await page.getByRole('button', { name: 'Open Dealer' }).click();
  const drawer = page.getByRole('dialog', { name: 'Dealer' });
  await expect(drawer).toContainText('Sort order12');
  await drawer.getByRole('button', { name: 'Edit' }).click();
  // The sheet of the new level may still be closing.
  const form = page.getByRole('dialog', { name: 'Edit price level' });
  await expect(form.getByLabel('Markup %')).toHaveValue('7.5');
  await form.getByLabel('Markup %').fill('');
  await form.getByLabel('Description').fill('Shops that sell on');
  await save.click();
  await expect(page.getByText('Price level updated')).toBeVisible();
  await expect(page.getByText('+7.5%')).toHaveCount(0);

  await page.getByRole('button', { name: 'Open Dealer' }).click();
  await drawer.getByRole('button', { name: 'Delete' }).click();
  await page.getByRole('dialog', { name: 'Delete Price Level' }).getByRole('button', { name: 'Delete' }).click();
  await expect(page.getByText('No matches')).toBeVisible();
  await page.getByRole('button', { name: 'Clear search' }).click();
  await page.getByRole('button', { name: 'Open Retail' }).click();
  await expect(page.getByRole('dialog').getByRole('button', { name: 'Delete' })).toBeDisabled();
});
