/*
 * Checks the dashboard against a small shop that is filled through the app's API. The first test
 * follows one sale from the till into the figures, the shelf and the stock alerts; the second
 * makes the dashboard's request fail, mends it, and then unlocks as a cashier. fillShop gives both
 * the same start: 72 Rice at 50 each, no Soap and an open till. Its changes bypass the pages, so
 * figures read before them have to catch up.
 */
import { expect, type Page } from '@playwright/test';

import { openPage, startShop, test, unlock } from './shop';

const CASHIER = { name: 'Ana Cruz', pin: '2222' };

test('the first sale of a new shop shows in its figures and on its shelf', async ({ page }) => {
  // exact counts only for names given as strings; a pattern such as /Rice/ still matches part of a
  // name.
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
  await startShop(page);
  // The empty figures must show first, so that they are known to have been read before there is
  // any stock or sale.
  await expect(page.getByText('No sales in this period yet')).toBeVisible();
  await fillShop(page);
  await openPage(page, '/online/products');
  await expect(button('Open Rice')).toContainText('72');
  await openPage(page, '/online/dashboard');

  await button('New Sale').click();
  await button(/Rice/).click();
  await button(/^Charge/).click();
  // One Rice at 50 is the only sale, so the average is 50.00 / 1 = 50.00, and the shelf goes from
  // 72 to 71.
  await button('Complete sale · 50.00').click();
  await button('Next sale').click();
  // The page was open all the time; its figures were read before the sale.
  await page.goBack();
  await expect(page.getByText('avg ₱50.00 / sale')).toBeVisible();
  await expect(page.getByText('No sales in this period yet')).toBeHidden();
  await expect(button('Open Rice')).toContainText('1 sold');
  await button('Open SI-000001').click();
  await expect(page.getByRole('dialog', { name: 'Transaction Details' })).toContainText('Rice');
  await page.keyboard.press('Escape');
  // The sheet has to be gone before the step back, which is meant to leave the page.
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await page.goBack();
  await expect(page.getByText('avg ₱50.00 / sale')).toBeVisible();
  await openPage(page, '/online/products');
  await expect(button('Open Rice')).toContainText('71');
  await openPage(page, '/online/dashboard');

  // The two alerts are Rice, whose lot expires in ten days, and Soap, which was never delivered.
  // Neither counts as low: 71 is plenty, and none at all has a tab of its own.
  await button(/^Inventory Alerts: 2/).click();
  await expect(button('Open Rice')).toContainText('71');
  await page.getByRole('tab', { name: 'Out of stock, 1' }).click();
  await expect(page.getByText('1 item', { exact: true })).toBeVisible();
  await expect(button('Open Soap')).toContainText('Out');
  await page.getByRole('tab', { name: 'Low stock, 0' }).click();
  await expect(page.getByText('Nothing is low')).toBeVisible();
  await page.getByRole('tab', { name: 'All' }).click();
  // The spaces are dropped, as the filter reads “4800”. That is the barcode of Rice, so Soap
  // leaves the list.
  await page.getByPlaceholder('Search products').fill(' 4800 ');
  await button('Remove filter “4800”').waitFor();
  await expect(button('Open Soap')).toHaveCount(0);
  await button('Open Rice').click();
  await expect(page.getByRole('dialog', { name: 'Rice' })).toContainText('4800 · 71 on hand');
  // 71 are left of the 72 in the lot: Rice tracks its batches, so the sale was taken from the lot
  // as well.
  await expect(page.getByRole('dialog', { name: 'Rice' })).toContainText('71/72');
});

test('figures that can’t be read say why, and a cashier sees only the tasks', async ({ page }) => {
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  await startShop(page);
  await expect(page.getByText('No sales yet', { exact: true })).toBeVisible();
  await fillShop(page);
  await page.evaluate(() => {
    // Fails in the client before anything is sent, and only for the dashboard, so the rest of the
    // app goes on working. The interceptor lives in the page, so a reload would remove it too.
    const broken = shopApi?.interceptors.request.use((request) => {
      if (request.url === '/dashboard') throw new Error('The disk is full');
      return request;
    });
    // The interceptor's number is known only in here, so a later evaluate ends the failure by
    // sending an event.
    addEventListener('mend', () => shopApi?.interceptors.request.eject(broken ?? 0));
  });
  // This period has not been read yet, so there are no earlier figures to show in place of the
  // failed ones.
  await page.getByRole('radio', { name: '90 days' }).click();
  await expect(page.getByRole('alert')).toBeVisible();
  // What was read before still shows.
  await page.getByRole('radio', { name: '30 days' }).click();
  await expect(page.getByText('No sales yet', { exact: true })).toBeVisible();
  await page.getByRole('radio', { name: '90 days' }).click();
  await expect(page.getByRole('alert')).toBeVisible();
  // Mending sends no request by itself; the tap on the message does. fillShop sells nothing, so a
  // good answer still reads “No sales yet”.
  await page.evaluate(() => dispatchEvent(new Event('mend')));
  await page.getByText('Tap to retry').click();
  await expect(page.getByText('No sales yet', { exact: true })).toBeVisible();

  // The reload locks the shop, which lets another person unlock it.
  await page.reload();
  await unlock(page, CASHIER);
  await expect(page.getByRole('heading', { name: /^Good \w+, Ana/ })).toBeVisible();
  await expect(button('New Sale')).toBeVisible();
  await expect(button('Add Product')).toHaveCount(0);
  await expect(page.getByText('Net Profit')).toHaveCount(0);
});

/** A cashier, rice that expires soon, soap that is gone, and an open till. */
function fillShop(page: Page) {
  // The function runs in the page, where the constants of this module do not exist, so the cashier
  // is handed over as an argument.
  return page.evaluate(async ({ name, pin }) => {
    const api = globalThis.shopApi;
    if (!api) throw new Error('The shop does not answer.');
    await api.post('/users/invite', { name, pin, role_id: 'role_cashier' });
    const rice = { name: 'Rice', barcode: '4800', selling_price: 50, track_batches: true };
    const { data } = await api.post<{ id: string }>('/products', rice);
    await api.post('/products', { name: 'Soap', selling_price: 20 });
    // Counted from today, so the lot is close to its expiry but not past it on whatever day the
    // test runs; a fixed date would run out.
    const day = new Date(Date.now() + 10 * 86_400_000).toISOString().slice(0, 10);
    const lot = { product_id: data.id, quantity: 72, unit_cost: 40, lot_number: 'A', expiry_date: day };
    const delivery = await api.post('/inventory/goods-receipts', { received_date: '2026-01-02', items: [lot] });
    // A receipt's answer wraps its content once more than a product's does, hence data.data.id
    // here and data.id above.
    await api.post(`/inventory/goods-receipts/${delivery.data.data.id}/confirm`);
    await api.post('/pos/sessions/open', { terminal_id: 'local-terminal', opening_cash: 500 });
  }, CASHIER);
}
