import { expect } from '@playwright/test';

import { startShop, test, unlock } from './shop';

test('a sale is paid in parts at the price of the moment, and its shift closes short', async ({ page }) => {
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
  const cash = page.getByLabel('CASH RECEIVED');
  await startShop(page);
  const id = await page.evaluate(async () => {
    const haircut = { name: 'Haircut', type: 'service', selling_price: 135 };
    return (await shopApi?.post<{ id: string }>('/products', haircut))?.data.id;
  });
  await page.goto('/online');
  await unlock(page);

  await page.getByLabel('Opening cash').fill('500');
  await button('Open shift').click();
  await button(/^Haircut/).click();
  await button(/^Charge/).click();
  await expect(cash).toHaveValue('135');
  await cash.fill('1.2.3');
  await expect(button('Enter an amount')).toBeDisabled();

  // The price changes while the customer looks for money.
  await page.evaluate((haircut) => shopApi?.put(`/products/${haircut}`, { selling_price: 150 }), id);
  await cash.fill('200');
  await button('Complete sale · 135.00').click();
  await expect(page.getByText('Prices changed')).toBeVisible();
  await expect(cash).toHaveValue('150');

  await cash.fill('50');
  await button('Add ₱50.00 Cash · pay rest next').click();
  await page.getByRole('radio', { name: /^GCash/ }).click();
  await expect(button('Enter reference no.')).toBeDisabled();
  await page.getByLabel('Reference no.', { exact: true }).fill('7741');
  // Whoever taps everything twice, or wants to leave too early, still sees how the sale went.
  await page.evaluate(() =>
    shopApi?.interceptors.response.use((reply) => new Promise((arrive) => setTimeout(arrive, 500, reply))),
  );
  await button('Complete sale · 150.00').dblclick();
  await page.keyboard.press('Escape');
  await expect(page.getByText('Sale complete')).toBeVisible();
  await button('Print receipt').click();
  await expect(page.getByText('Print failed')).toBeVisible();
  await button('Next sale').click();

  await button('Maria Santos menu').click();
  await button('End shift').click();
  await expect(page.getByText('550.00')).toBeVisible();
  await page.getByLabel('Counted cash').fill('530');
  await expect(page.getByText('Short by 20.00')).toBeVisible();
  await button('Close shift & sign out').click();
  await expect(page.getByText('Cash variance: -20.00')).toBeVisible();
  await unlock(page);
  await page.goto('/online/sessions');
  await unlock(page);
  await button(/^Open SHIFT/).click();
  await expect(page.getByText('Short 20.00').last()).toBeVisible();
});
