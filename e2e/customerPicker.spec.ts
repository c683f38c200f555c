import { expect, type Page } from '@playwright/test';

import { startOnline } from './online';
import { button, holdBack, test } from './shop';

test('the customer picker waits for the connection, and never opens by itself over another sale', async ({
  page,
  context,
}) => {
  await startOnline(page);
  await page.evaluate(() => shopApi?.post('/customers', { type: 'company', company_name: 'Aling Nena' }));
  await startSale(page);
  await button(page, 'Browse customers').click();
  const nena = button(page, /^Aling Nena/);
  await expect(nena).toBeEnabled();

  await context.setOffline(true);
  await expect(page.getByText('Reconnect to choose a customer.')).toBeVisible();
  await expect(nena).toBeDisabled();
  await context.setOffline(false);
  await expect(page.getByText('Reconnect to choose a customer.')).toBeHidden();
  await expect(nena).toBeEnabled();

  await button(page, 'New customer').click();
  await page.getByLabel('First name').fill('Ben');
  await context.setOffline(true);
  await expect(page.getByText('Reconnect to save.')).toBeVisible();
  await expect(page.getByLabel('First name')).toHaveValue('Ben');
  await context.setOffline(false);
  await expect(page.getByText('Reconnect to save.')).toBeHidden();
  await page.getByLabel('Last name').fill('Cruz');
  await button(page, 'Create Customer').click();
  await expect(page.getByRole('heading', { name: 'Choose customer' })).toBeHidden();
  await expect(page.getByText('Ben Cruz').last()).toBeVisible();
  await button(page, 'Remove customer').click();

  await button(page, 'Browse customers').click();
  await context.setOffline(true);
  await expect(page.getByText('Reconnect to choose a customer.')).toBeVisible();
  await page.keyboard.press('Escape');
  await button(page, /^Charge/)
    .last()
    .click();
  await button(page, 'Queue offline sale · 100.00').click();
  await button(page, 'Next sale').click();
  await pickHaircut(page);
  await expect(button(page, 'Browse customers')).toBeDisabled();
  await context.setOffline(false);
  await expect(button(page, 'Browse customers')).toBeEnabled();
  await expect(page.getByRole('heading', { name: 'Choose customer' })).toBeHidden();
});

test('a new customer who is read after the picker was closed gets no sale on their account', async ({ page }) => {
  await startOnline(page);
  await startSale(page);
  const answer = await holdBack(page, '/customers/');
  await button(page, 'Browse customers').click();
  await button(page, 'New customer').click();
  await page.getByLabel('First name').fill('Ben');
  await page.getByLabel('Last name').fill('Cruz');
  await button(page, 'Create Customer').click();
  await expect(button(page, /^Ben Cruz/)).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(page.getByRole('heading', { name: 'Choose customer' })).toBeHidden();
  const read = page.waitForResponse(/\/customers\/\w/);
  await answer();
  await read;
  await button(page, /^Charge/)
    .last()
    .click();
  await expect(button(page, /^Complete sale/)).toBeVisible();

  await button(page, 'Back to cart').click();
  // The office has added somebody.
  await page.evaluate(() => shopApi?.post('/customers', { type: 'company', company_name: 'Aling Rosa' }));
  await button(page, 'Browse customers').click();
  await expect(button(page, /^Aling Rosa/)).toBeVisible({ timeout: 20_000 });
  const ben = button(page, /^Ben Cruz/);
  await expect(ben).toBeEnabled();
  // The office gives him another price level, and the cashier is faster than the news.
  await page.evaluate(async () => {
    const { data } = await shopApi!.get('/customers', { params: { search: 'Ben' } });
    await shopApi!.put(`/customers/${data.data[0].id}`, { preferred_price_level_id: 'pl_wholesale' });
  });
  const tell = await holdBack(page, '/customers/');
  await ben.click();
  const order = button(page, /^Complete order/).last();
  await order.click();
  await expect(button(page, 'Create invoice · 100.00')).toBeVisible();
  await tell();
  await expect(page.getByText('Ben Cruz has another price level now.')).toBeVisible();
  await order.click();
  await expect(button(page, 'Create invoice · 80.00')).toBeVisible();
});

async function startSale(page: Page): Promise<void> {
  await page.evaluate(() => {
    const levels = [{ price_level_id: 'pl_wholesale', price: 80 }];
    return shopApi?.post('/products', { name: 'Haircut', type: 'service', selling_price: 100, price_levels: levels });
  });
  await page.goto('/online');
  await page.getByLabel('Opening cash').fill('500');
  await button(page, 'Open shift').click();
  await pickHaircut(page);
}

/** Ends in the cart, which is always open beside the products of a tablet. */
async function pickHaircut(page: Page): Promise<void> {
  await page.getByPlaceholder('Search or scan barcode').fill('hair');
  await button(page, /^Haircut/).click();
  if ((page.viewportSize()?.width ?? 0) < 900) await button(page, /^Review sale/).click();
}
