import { expect, type Page } from '@playwright/test';

import { startOnline } from './online';
import { button, openPage, test } from './shop';

const sheet = (page: Page, name: string) => page.getByRole('dialog', { name, exact: true });
const amount = (page: Page) => sheet(page, 'Collect Payment').getByRole('textbox', { name: 'Amount', exact: true });
const collect = (page: Page) => sheet(page, 'Collect Payment').getByRole('button', { name: 'Collect Payment' });

/** Each reply to reading such a path takes this long from now on. */
async function slowDown(page: Page, path: RegExp, milliseconds: number): Promise<void> {
  await page.unroute(path);
  await page.route(path, async (route) => {
    if (route.request().method() === 'GET') await new Promise((resolve) => setTimeout(resolve, milliseconds));
    await route.fallback();
  });
}

/** What a colleague does on another device: nothing here is told about it. */
async function elsewhere(page: Page, method: 'post' | 'put', path: string, body: object) {
  return page.evaluate(async ([send, url, sent]) => (await shopApi![send](url, sent)).data, [
    method,
    path,
    body,
  ] as const);
}

/** Aling Nena owes 1,000 for two sacks of rice, of which eight are left. */
async function fillShop(page: Page) {
  return page.evaluate(async () => {
    const api = shopApi!;
    const { data: nena } = await api.post('/customers', { type: 'company', company_name: 'Aling Nena' });
    const { data: rice } = await api.post('/products', { name: 'Rice sack', selling_price: 500 });
    const goods = { items: [{ product_id: rice.id, quantity: 10, unit_cost: 400 }], received_date: '2026-01-05' };
    const delivery = await api.post('/inventory/goods-receipts', goods);
    await api.post(`/inventory/goods-receipts/${delivery.data.data.id}/confirm`);
    const items = [{ product_id: rice.id, quantity: 2, unit_price: 500 }];
    const { data: order } = await api.post('/orders', { customer_id: nena.id, items });
    await api.put(`/orders/${order.id}/status`, { status: 'confirmed' });
    await api.post(`/orders/${order.id}/invoice`);
    const { data: invoices } = await api.get('/invoices');
    return [invoices.data[0].id, nena.id] as [invoice: string, nena: string];
  });
}

test('a payment is collected for what is owed now, however slowly that is read', async ({ page }) => {
  test.slow();
  await startOnline(page);
  const [invoice, nena] = await fillShop(page);
  const pay = (paid: number) =>
    elsewhere(page, 'post', `/payments/invoices/${invoice}/apply`, { amount: paid, payment_method_id: 'pm_cash' });
  await openPage(page, '/online/customers');
  await button(page, /^Open Aling Nena/).click();
  const account = page.getByRole('main', { name: 'Aling Nena' });
  await expect(account).toContainText('₱1,000.00');

  let due = 1000;
  for (const wait of [200, 3000, 15_000]) {
    await slowDown(page, /\/v1\/(customers|invoices)/, wait);
    await pay(100);
    due -= 100;
    await button(page, 'Collect Payment').click();
    await expect(sheet(page, 'Collect Payment')).toBeVisible();
    await expect(collect(page)).toBeDisabled();
    await expect(sheet(page, 'Collect Payment')).toContainText(`Outstanding balance₱${due}.00`, { timeout: 40_000 });
    await page.getByRole('checkbox', { name: 'INV-000001' }).click({ timeout: 40_000 });
    await expect(amount(page)).toHaveValue(String(due));
    await page.keyboard.press('Escape');
    await button(page, 'Discard and leave').click();
    await expect(page.getByRole('dialog')).toHaveCount(0);
  }

  // A colleague is quicker: what was refused goes on with what is owed now.
  await slowDown(page, /\/v1\/(customers|invoices)/, 200);
  await button(page, 'Collect Payment').click();
  await page.getByRole('checkbox', { name: 'INV-000001' }).click();
  await expect(amount(page)).toHaveValue('700');
  await pay(100);
  await collect(page).click();
  await expect(page.getByText(/^That is more than/)).toBeVisible();
  await expect(sheet(page, 'Collect Payment')).toContainText('Outstanding balance₱600.00');
  await expect(amount(page)).toHaveValue('600');
  await expect(collect(page)).toBeEnabled();
  await page.keyboard.press('Escape');
  await button(page, 'Discard and leave').click();

  // The page of the invoice stays open while a colleague collects.
  await openPage(page, '/online/invoices');
  await button(page, /^Open Aling Nena/).click();
  await expect(page.getByRole('main', { name: 'INV-000001' })).toContainText('Balance due₱600.00');
  await pay(200);
  await button(page, 'Collect payment').click();
  await expect(amount(page)).toHaveValue('400');
  await pay(100);
  const credit = { customer_id: nena, amount: 50, reason: 'goodwill' };
  const note = await elsewhere(page, 'post', '/credit-notes', credit);
  await collect(page).click();
  await expect(amount(page)).toHaveValue('300');
  await page.getByRole('checkbox', { name: /^Apply credit note CN/ }).click();
  await expect(amount(page)).toHaveValue('250');
  await elsewhere(page, 'post', `/credit-notes/${note.id}/void`, { void_reason: 'Issued twice' });
  await collect(page).click();
  await page.getByRole('checkbox', { name: 'Apply credit note', exact: true }).click();
  await expect(amount(page)).toHaveValue('300');
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await pay(300);
  const more = button(page, 'More actions');
  if (await more.isVisible()) await more.click();
  await button(page, 'Process return').click();
  await expect(page.getByRole('radio', { name: /^Cash refund/ })).toBeChecked();
});

test('a count is questioned if somebody sold meanwhile, and a late answer closes only its own page', async ({
  page,
}) => {
  test.slow();
  await startOnline(page);
  const product = { name: 'Syrup', cost_price: 40, selling_price: 50, track_batches: true };
  const { id: syrup } = await elsewhere(page, 'post', '/products', product);
  const lot = { product_id: syrup, quantity: 8, unit_cost: 40, lot_number: 'A', expiry_date: '2040-01-31' };
  const goods = { items: [lot], received_date: '2026-01-05' };
  const delivery = await elsewhere(page, 'post', '/inventory/goods-receipts', goods);
  await elsewhere(page, 'post', `/inventory/goods-receipts/${delivery.data.id}/confirm`, {});
  const lots = await page.evaluate(async (id) => (await shopApi!.get(`/products/${id}/batches`)).data.data, syrup);
  await openPage(page, '/online/adjustments');
  await button(page, 'New adjustment').click();
  await page.getByPlaceholder('Search name, SKU or barcode').fill('syr');
  await button(page, /^Syrup/).click();
  const count = page.getByLabel('Physical count for A');
  await count.fill('8');
  await page.getByLabel('Reason').fill('Monthly count');
  await elsewhere(page, 'post', '/inventory/adjustments', {
    adjustment_type: 'batch_correction',
    product_id: syrup,
    product_batch_id: lots[0].id,
    quantity: -2,
    reason: 'Broken',
  });
  await button(page, 'Submit for approval').click();
  const question = sheet(page, 'Stock has changed');
  await expect(question).toContainText('8 before, 6 now.');
  await page.keyboard.press('Escape');
  await expect(page.getByText('System total 6 pcs.')).toBeVisible();
  await count.fill('5');
  await button(page, 'Submit for approval').click();
  await expect(page.getByText(/^(Stock adjusted|Adjustment submitted)$/)).toBeVisible();

  await elsewhere(page, 'post', '/products', { name: 'Ice', cost_price: 5, selling_price: 10 });
  await openPage(page, '/online/products');
  await button(page, /^Open Ice/).click();
  await page.route(/\/v1\/products\//, async (route) => {
    if (route.request().method() === 'DELETE') await page.waitForURL(/movements/);
    await route.fallback();
  });
  await button(page, 'Delete product').click();
  await sheet(page, 'Delete Product').getByRole('button', { name: 'Delete' }).click();
  await button(page, 'Stock movements').click();
  await expect(page.getByText(/^Product (deleted|archived)/)).toBeVisible();
  await expect(page).toHaveURL(/movements/);
  await page.goBack();
  await expect(page).toHaveURL(/online\/products$/);
});
