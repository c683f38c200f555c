import { expect, type Page } from '@playwright/test';

import { writeBarcodeVideo } from './barcodeVideo';
import { installKeyboard, openKeyboard } from './onScreenKeyboard';
import { scan, startShop, test, unlock, withProfile } from './shop';

const SOAP = '4800000000125';
const RICE = '4800000000246';

test('a cashier picks by scanner and by finger, and the sale outlives a lock', async ({ page, viewport }) => {
  const phone = (viewport?.width ?? 0) < 900;
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
  const search = page.getByPlaceholder('Search or scan barcode');
  await startShop(page);
  await fillShop(page);
  await openRegister(page, phone);
  await expect(button(/Candy.*Out/)).toBeDisabled();

  for (let piece = 1; piece <= 2; piece += 1) {
    await scan(page, SOAP);
    await expect(search).toHaveValue('');
  }
  await scan(page, SOAP);
  await expect(search).toHaveValue(SOAP);
  await button('Hide notice').click();
  await button(/^Soap/).click();
  await expect(page.getByText('Only 2 pc in stock')).toBeVisible();
  await scan(page, '4800000000999');
  await expect(page.getByText('No products match')).toBeVisible();
  // The next code is found, even if it is typed behind the old one.
  await search.press('End');
  await scan(page, RICE);
  await expect(search).toHaveValue('');
  await button(/Haircut/).click();
  const sale = button(phone ? 'Review sale, 4 items, 240.00 pesos' : 'Charge 240.00');
  await expect(sale).toBeVisible();

  // Scanned while a quantity is being changed, rice is added as a product and doesn't become the quantity.
  if (phone) await sale.click();
  await page.getByLabel('Quantity').first().click();
  await scan(page, RICE);
  await expect(page.getByText('2 × 50.00')).toBeVisible();
  await expect(page.getByLabel('Quantity').first()).toHaveValue('2');
  // While it is empty, the old quantity counts, and no digit of the code.
  await page.getByLabel('Quantity of Haircut').fill('');
  await page.waitForTimeout(500);
  await scan(page, RICE);
  await expect(page.getByText('3 × 50.00')).toBeVisible();
  await expect(page.getByText('1 × 150.00')).toBeVisible();
  await page.getByLabel('Quantity').nth(1).fill('1');
  if (phone) await button('Close').click();
  await expect(sale).toBeVisible();

  await button('Maria Santos menu').click();
  await button('Log out').click();
  await page.getByRole('dialog', { name: 'Log out?' }).getByRole('button', { name: 'Log out' }).click();
  await unlock(page);
  await openRegister(page, phone);
  await expect(sale).toBeVisible();

  if (phone) await sale.click();
  // What can't be read goes with its line.
  await page.getByLabel('Quantity of Soap').fill('1..');
  await button('Remove Soap').press('Enter');
  await expect(button('Remove Rice')).toBeFocused();
  await button('Remove Haircut').press('Enter');
  await expect(phone ? page.getByRole('dialog', { name: 'Cart' }) : search).toBeFocused();
});

test('a sale has its units, lots and discounts, and is charged as it shows', async ({ page, viewport }) => {
  const phone = (viewport?.width ?? 0) < 900;
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
  await startShop(page);
  await fillShop(page);
  await openRegister(page, phone);
  await button(/Soap/).click();
  await button(/Rice/).click();
  await button(/Tablets/).click();
  // Whoever scans on must hear that a question is in the way.
  await scan(page, RICE);
  await expect(page.getByText('Rice was not added')).toBeVisible();
  await button(/Lot B/).click();

  if (phone) await button(/^Review sale/).click();
  await button('Sold per pc, tap to switch unit').click();
  if (phone) await button('Close').click();
  await button(phone ? 'Charge' : /^Charge/).click();
  await expect(page.getByRole('alert').filter({ hasText: 'Soap' })).toContainText('Not enough in stock for 1 dozen');
  await button('Sold per dozen, tap to switch unit').click();
  await button('More Soap').click();

  await button('Sold per kg, tap to switch unit').click();
  await expect(page.getByText('1 × 1,250.00')).toBeVisible();
  await page.getByLabel('Quantity').first().fill('9');
  await expect(page.getByText('2 × 20.00')).toBeVisible();
  await page.getByLabel('Quantity').nth(2).fill('7');
  await page.getByLabel('Quantity').nth(2).press('Enter');
  await button(/^Batch B/).click();
  await button(/Lot A/).click();
  await expect(page.getByText('5 × 35.00')).toBeVisible();

  await button(/^Apply discount/)
    .first()
    .click();
  await button(/Dented/).click();
  await page.getByLabel("Manager's PIN").fill('9999');
  await button('Approve').click();
  await expect(page.getByText('Approval failed')).toBeVisible();
  await page.getByLabel("Manager's PIN").fill('1234');
  await button('Approve').click();
  await button('Charge 1,460.00').click();
  await expect(button('Complete sale · 1,460.00')).toBeVisible();
  await button('Back to cart').click();

  await button('Add discount').click();
  await button(/Senior Citizen/).click();
  await page.getByLabel('ID number').fill(' /');
  await expect(button('Continue')).toBeDisabled();
  await page.getByLabel('ID number').fill('SC 12-ab/c');
  await page.getByLabel('ID number').press('Enter');
  await button('Senior Citizen ✕').click();

  if (phone && viewport) {
    await page.setViewportSize({ width: 740, height: 360 });
    for (const name of ['More Soap', /^Charge/]) await expect(button(name)).toBeInViewport({ ratio: 1 });
    await page.setViewportSize(viewport);
  }

  const tablets = page.getByLabel('Quantity').nth(2);
  await tablets.fill('5..');
  await button('Charge 1,460.00').click();
  await expect(page.getByText('“5..” is no quantity')).toBeVisible();
  // This counts instead, and nobody has seen it before.
  await expect(tablets).toHaveValue('5');
  await button('Add discount').click();
  await button(/Regular customer/).click();
  await page.getByLabel("Manager's PIN").fill('1234');
  await button('Approve').click();
  await button('Charge 1,450.00').click();
  await button('Complete sale · 1,450.00').click();
  await expect(page.getByText('Sale complete')).toBeVisible();
  const sales = await page.evaluate(() => shopApi?.get('/pos/transactions'));
  expect(sales?.data.data).toMatchObject([{ discount_approver: { first_name: 'Maria' } }]);
});

test('the camera adds what it recognises, and a product with variants asks which one is meant', async ({
  baseURL,
  launchOptions,
  viewport,
}, testInfo) => {
  const film = testInfo.outputPath('barcode.y4m');
  writeBarcodeVideo(film, SOAP);
  const camera = [
    '--use-fake-ui-for-media-stream',
    '--use-fake-device-for-media-stream',
    `--use-file-for-fake-video-capture=${film}`,
  ];
  const options = { ...launchOptions, args: [...(launchOptions.args ?? []), ...camera], baseURL, viewport };
  await withProfile(options, async (browser) => {
    const page = await browser.newPage();
    await startShop(page);
    await fillShop(page);
    await page.evaluate(sellVariants, 'Haircut');
    await openRegister(page, (viewport?.width ?? 0) < 900);

    const scanner = page.getByRole('button', { name: 'Scan barcode with camera' });
    await page.route('**/zxing_reader*', (route) => route.abort());
    await scanner.click();
    await expect(page.getByText('The barcode reader could not be loaded.')).toBeVisible();
    await page.getByRole('button', { name: 'Close scanner' }).click();
    await page.unroute('**/zxing_reader*');
    await scanner.click();
    await expect(page.getByText('Added Soap')).toBeVisible();
    await expect(page.getByText('Soap: Only 2 pc in stock')).toBeVisible();
    await page.getByRole('button', { name: 'Done' }).click();

    await page.getByRole('button', { name: /Haircut.*from 150.00/ }).click();
    await expect(page.getByRole('button', { name: /Children/ })).toBeDisabled();
    await page.getByRole('button', { name: /Ladies/ }).click();
    await page.getByRole('button', { name: /Lot Monday/ }).click();
    await expect(page.getByRole('dialog')).toHaveCount(0);
    await expect(page.getByText(/290.00/).first()).toBeVisible();
  });
});

test('a finger that goes on tapping + while the keyboard closes changes only its own line', async ({
  page,
  viewport,
}) => {
  const phone = (viewport?.width ?? 0) < 900;
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
  await installKeyboard(page);
  await page.setViewportSize(phone ? { width: 360, height: 616 } : { width: 960, height: 540 });
  await startShop(page);
  await fillShop(page);
  await openRegister(page, phone);
  for (const name of [/^Haircut/, /^Rice/]) await button(name).click();
  if (phone) await button(/^Review sale/).click();
  const quantity = page.getByLabel('Quantity of Haircut');
  await quantity.click();
  await openKeyboard(page, 270);
  await quantity.fill('7');
  const more = button('More Haircut');
  await more.click({ trial: true });
  const { x, y } = (await more.boundingBox()) ?? { x: 0, y: 0 };
  await page.mouse.click(x + 20, y + 20);
  await openKeyboard(page, 0);
  await page.mouse.click(x + 20, y + 20);
  await expect(quantity).toHaveValue('9');
});

/** Navigates without reloading the app. */
async function openRegister(page: Page, phone: boolean): Promise<void> {
  await page.getByRole('button', { name: phone ? 'Register' : 'Point of Sale', exact: true }).click();
  await page.getByRole('button', { name: /POS Terminal/ }).click();
  await expect(page.getByText('SHIFT-000001')).toBeVisible();
}

/** Rice by the kilo and the sack, two pieces of soap, tablets in two lots, candy that is gone, a service. */
function fillShop(page: Page) {
  return page.evaluate(
    async ({ soap, rice }) => {
      const api = globalThis.shopApi;
      if (!api) throw new Error('The shop does not answer.');
      const add = async (product: object) => (await api.post('/products', { type: 'physical', ...product })).data.id;
      const sack = { purchase_pack_unit: 'sack', purchase_pack_size: 25 };
      const dozen = { purchase_pack_unit: 'dozen', purchase_pack_size: 12 };
      const riceId = await add({ name: 'Rice', selling_price: 50, barcode: rice, base_unit: 'kg', ...sack });
      const soapId = await add({ name: 'Soap', selling_price: 20, barcode: soap, ...dozen });
      const tabletsId = await add({ name: 'Tablets', selling_price: 35, track_batches: true });
      await add({ name: 'Candy', selling_price: 1 });
      await add({ name: 'Haircut', selling_price: 150, type: 'service' });
      const lot = { product_id: tabletsId, unit_cost: 20 };
      const items = [
        { product_id: riceId, quantity: 60, unit_cost: 40 },
        { product_id: soapId, quantity: 2, unit_cost: 10 },
        { ...lot, quantity: 5, lot_number: 'A', expiry_date: '2098-01-31' },
        { ...lot, quantity: 9, lot_number: 'B', expiry_date: '2099-01-31' },
      ];
      const delivery = await api.post('/inventory/goods-receipts', { received_date: '2026-01-02', items });
      await api.post(`/inventory/goods-receipts/${delivery.data.data.id}/confirm`);
      const approved = { type: 'fixed_amount', requires_approval: true };
      await api.post('/discount-types', {
        ...approved,
        name: 'Dented',
        code: 'DENT',
        value: 5,
        applies_to: 'line_item',
      });
      await api.post('/discount-types', { ...approved, name: 'Regular customer', code: 'SUKI', value: 10 });
      await api.post('/pos/sessions/open', { terminal_id: 'local-terminal', opening_cash: 500 });
    },
    { soap: SOAP, rice: RICE },
  );
}

/** Runs in the page: the product comes as a server would send it. */
function sellVariants(name: string) {
  const batches = ['Monday', 'Tuesday'].map((day) => ({
    id: day,
    lot_number: day,
    expiry_date: null,
    remaining_quantity: 3,
  }));
  const variant = { price: 250, price_tiers: [], pool_batch_id: null, sku: null, barcode: null, has_batches: true };
  const variants = [
    { ...variant, id: 'l', name: 'Ladies', available_stock: 6, batches },
    { ...variant, id: 'c', name: 'Children', available_stock: 0, batches: [] },
  ];
  globalThis.shopApi?.interceptors.response.use((reply) => {
    const sold = reply.config.url === '/pos/products/sync' ? reply.data.data : [];
    for (const product of sold) {
      if (product.name === name) Object.assign(product, { click_type: 'variant', has_variants: true, variants });
    }
    return reply;
  });
}
