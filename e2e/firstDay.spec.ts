import { expect, type Page } from '@playwright/test';

import { countPrintedFrames, openPrinter } from './printer';
import { startShop, test, unlock } from './shop';

const SOAP = '4800000000125';

test('an owner who works alone has a first day, from the printer to the list of shifts', async ({ page, viewport }) => {
  test.slow();
  const phone = (viewport?.width ?? 0) < 900;
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
  /** On a phone, one goes from a page back to its group; the groups are the tabs. */
  const open = async (tab: string, name: RegExp) => {
    if (phone) await button(tab).click();
    await button(name).click();
  };
  const openRegister = async () => {
    await open('Register', phone ? /^Open POS Terminal/ : /^Point of Sale/);
    if (!phone) await button(/^POS Terminal/).click();
  };
  const leave = () => (phone ? button('Back').click() : Promise.resolve());
  await countPrintedFrames(page);
  await startShop(page, { address: '12 Rizal Street' });
  await fillShop(page);

  await openPrinter(page);
  await page.getByRole('radio', { name: 'Full page (A4)' }).click();
  await button('Save changes').click();
  await expect(page.getByText('Printer saved')).toBeVisible();
  await leave();
  await leave();

  await openRegister();
  await page.getByLabel('Opening cash').fill('1000');
  await button('Open shift').click();

  const search = page.getByPlaceholder('Search or scan barcode');
  await search.fill('ric');
  await expect(button(/Soap/)).toHaveCount(0);
  await button(/Rice/).click();
  await search.fill('');
  await button('Medicines').click();
  await button(/Tablets/).click();
  await button(/Lot B/).click();
  await search.fill(SOAP);
  await search.press('Enter');
  if (phone) await button(/^Review sale, 3 items/).click();
  await button('Sold per pc, tap to switch unit').click();
  await button('Add discount').click();
  await button(/Senior Citizen/).click();
  await page.getByLabel('ID number').fill('SC-1234');
  await button('Continue').click();

  // A fifth less: this shop's prices include no VAT that would be taken off first.
  await button('Charge 480.00').click();
  await page.getByLabel('CASH RECEIVED').fill('200');
  await button('Add ₱200.00 Cash · pay rest next').click();
  await page.getByRole('radio', { name: /^GCash/ }).click();
  await page.getByLabel('Reference no.', { exact: true }).fill('7741');
  await button('Complete sale · 480.00').click();
  await button('Print receipt').click();
  const receipt = page.frameLocator('iframe').locator('body');
  await expect(receipt).toContainText(/Corner Store\s+12 Rizal Street/);
  await expect(receipt).toContainText('SC-1234');
  await expect(receipt).toContainText('480.00');
  await button('Next sale').click();

  await button(/Tablets/).click();
  await button(/Lot B/).click();
  await button(/^Charge/).click();
  await button('Complete sale · 70.00').click();
  await button('Next sale').click();
  await button('Back to Register menu').click();

  await open('Register', /^Transactions/);
  const find = page.getByPlaceholder('Search ref no. or customer');
  await find.fill('-000002');
  await expect(page.getByText('1 transaction', { exact: true })).toBeVisible();
  await button('Open SI-000002').click();
  await button('Request Void').click();
  await page.getByLabel('Reason').fill('Rung up twice');
  await button('Continue').click();
  await page.getByLabel('Manager PIN').fill('1234');
  await button('Void now').click();
  await expect(page.getByText(/Approve it under Approvals\.$/)).toBeVisible();
  await button('Leave pending for remote approval').click();
  await find.fill('');
  await button('Open SI-000001').click();
  await button('Reprint receipt').click();
  await expect.poll(() => page.evaluate(() => globalThis.printedFrames)).toBe(2);
  // Printing has not left the keyboard focus in the printed page.
  await page.keyboard.press('Escape');
  await leave();
  await open('Manage', /^Approvals/);
  await button('Open SI-000002').click();
  await button('Approve').click();
  await expect(page.getByText('Approved SI-000002')).toBeVisible();
  await leave();

  await openRegister();
  await button('Maria Santos menu').click();
  await button('End shift').click();
  await page.getByLabel('Counted cash').fill('1200');
  await expect(page.getByText('Balanced ✓')).toBeVisible();
  await button('Close shift & sign out').click();
  await unlock(page);
  await open('Register', /^Point of Sale/);
  await button(/^Sessions/).click();
  await expect(button('Open SHIFT-000001')).toContainText('Balanced');
  await expect(button('Open SHIFT-000001')).toContainText('480.00');
});

/** Rice, soap by the piece and the dozen, and tablets in two lots. */
function fillShop(page: Page) {
  return page.evaluate(async (barcode) => {
    const api = globalThis.shopApi;
    if (!api) throw new Error('The shop does not answer.');
    const add = async (path: string, body: object) => (await api.post(path, body)).data.id;
    const medicines = await add('/products/categories', { name: 'Medicines' });
    const rice = await add('/products', { name: 'Rice', selling_price: 50 });
    const dozen = { purchase_pack_unit: 'dozen', purchase_pack_size: 12 };
    const soap = await add('/products', { name: 'Soap', selling_price: 40, barcode, base_unit: 'pc', ...dozen });
    const tablets = { name: 'Tablets', selling_price: 70, track_batches: true, category_id: medicines };
    const lot = { product_id: await add('/products', tablets), unit_cost: 20 };
    const items = [
      { product_id: rice, quantity: 50, unit_cost: 40 },
      { product_id: soap, quantity: 30, unit_cost: 20 },
      { ...lot, quantity: 5, lot_number: 'A', expiry_date: '2098-01-31' },
      { ...lot, quantity: 9, lot_number: 'B', expiry_date: '2099-01-31' },
    ];
    const delivery = await api.post('/inventory/goods-receipts', { received_date: '2026-01-02', items });
    await api.post(`/inventory/goods-receipts/${delivery.data.data.id}/confirm`);
  }, SOAP);
}
