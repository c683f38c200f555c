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
    return { nena: nena.id as string, rice: rice.id as string, invoice: invoices.data[0].id as string };
  });
}

test('a payment is collected for what is owed now, however slowly that is read', async ({ page }) => {
  test.slow();
  await startOnline(page);
  const { invoice } = await fillShop(page);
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
    await button(page, 'Discard').click();
    await expect(page.getByRole('dialog')).toHaveCount(0);
  }
});
