/*
 * Sells rice on a register whose connection, discounts or payment methods change in the middle of
 * a sale, and checks that the amounts agreed with the customer survive. fillShop sets up the goods
 * through the API, the tests sell through the screen, and changePromo alters the discount behind
 * the till's back. Where sales are uploaded, readBooks compares sales, stock and drawer on the
 * server in one go, so a sale that is missing, doubled or wrongly priced shows in several figures.
 * The expected figures depend on the 50 pieces in stock and the opening cash of 500.
 */
import { expect, type Page } from '@playwright/test';

import { befallNextWrite, loseAnswer, NO_ANSWER } from './faults';
import { startOnline } from './online';
import { countPrintedFrames, openPrinter } from './printer';
import { test } from './shop';

test('a register sells on without a connection, and the server has each sale once it is back', async ({
  page,
  context,
  viewport,
}) => {
  test.slow();
  // Below 900 pixels the cart is behind a button of its own, which has to be pressed before a
  // discount can be added. An unknown width counts as a phone.
  const phone = (viewport?.width ?? 0) < 900;
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
  const addRice = async () => {
    await page.getByPlaceholder('Search or scan barcode').fill('rice');
    await button(/^Rice/).click();
  };
  await countPrintedFrames(page);
  await startOnline(page);
  const rice = await fillShop(page);
  await openPrinter(page);
  await page.getByRole('radio', { name: 'Full page (A4)' }).click();
  await button('Save changes').click();
  await expect(page.getByText('Printer saved')).toBeVisible();

  await page.goto('/online');
  await page.getByLabel('Opening cash').fill('500');
  await button('Open shift').click();
  await addRice();
  await button(/^Charge/).click();
  await button('Complete sale · 100.00').click();
  await button('Next sale').click();

  await addRice();
  if (phone) await button(/^Review sale/).click();
  await button('Add discount').click();
  await button(/Promo/).click();
  await expect(button('Charge 90.00')).toBeVisible();
  await changePromo(page, 20);
  // The cart is already open when the promo goes from 10 to 20 percent. The click waits for a
  // button with the new amount, 100 − 20 = 80, so the till has to take up the change without a
  // reload.
  await button('Charge 80.00').click();

  // The connection drops with the answer to a sale: the cashier finishes it offline, and it stays one sale.
  await befallNextWrite(page, /pos\/transactions$/, loseAnswer);
  await button('Complete sale · 80.00').click();
  await expect(page.getByText(NO_ANSWER)).toBeVisible();
  await context.setOffline(true);
  await expect(page.getByText('Offline · cash only')).toBeVisible();
  await expect(page.getByLabel('CASH RECEIVED')).toHaveCount(1);
  // The server may already hold this sale, as just its answer was lost. Queuing it must send the
  // same sale again, which is why 80 appears once in the books at the end.
  await button('Queue offline sale · 80.00').click();
  await expect(page.getByText('Queued offline · syncs when back online')).toBeVisible();
  await expect(page.getByText(NO_ANSWER)).toBeHidden();
  await button('Next sale').click();
  await expect(page.getByText('Offline', { exact: true })).toBeVisible();
  await expect(button('1 unsynced')).toBeVisible();

  await addRice();
  if (phone) await button(/^Review sale/).click();
  await page.getByRole('textbox', { name: 'Walk-in customer name' }).fill('Lolo Ben');
  await button('Add discount').click();
  await button(/Senior Citizen/).click();
  await page.getByLabel('ID number').fill('SC-1234');
  await button('Continue').click();
  await button('Charge 71.43').click();
  await button('Queue offline sale · 71.43').click();
  await button('Print receipt').click();
  await expect(page.getByText('Receipt sent to printer')).toBeVisible();
  // The printed page is built in an iframe, so the receipt is read there and not on the screen.
  const receipt = page.frameLocator('iframe').locator('body');
  for (const text of ['OFF-000002', 'Lolo Ben', 'SC-1234', '71.43']) await expect(receipt).toContainText(text);
  await button('Next sale').click();

  await addRice();
  await button(/^Charge/).click();
  await page.getByLabel('CASH RECEIVED').fill('40');
  await button('Add ₱40.00 Cash · pay rest next').click();
  await page.getByLabel('CASH RECEIVED').fill('70');
  // Paid in two parts: after 40 there are 60 left, and 70 in cash gives 10 in change. The drawer
  // must gain 100, not the 110 handed over.
  await button('Queue offline sale · 100.00').click();
  await expect(page.getByText('10.00').first()).toBeVisible();
  await button('Next sale').click();

  await button('Maria Santos menu').click();
  await button('End shift').click();
  await expect(page.getByText('3 unsynced sales', { exact: true })).toBeVisible();

  // Closed while still offline, so this page can't upload anything. The new page has to find the
  // three sales in storage and send them.
  await page.close();
  await context.setOffline(false);
  const next = await context.newPage();
  await next.goto('/online');
  // readBooks throws as long as the page has no shopApi, so the client has to be there first.
  await next.waitForFunction(() => globalThis.shopApi !== undefined);
  await expect(next.getByText(/unsynced/)).toBeHidden();
  // Four sales of one piece each leave 50 − 4 = 46. The drawer holds 500 + 100 + 80 + 71.43 + 100
  // = 851.43. Polled, because the upload takes its time.
  await expect.poll(() => readBooks(next, rice)).toEqual({ sales: [71.43, 80, 100, 100], stock: 46, drawer: 851.43 });
});

test('a sale keeps the discounts that it was paid with, though later ones come over a slow line meanwhile', async ({
  page,
  viewport,
}) => {
  test.slow();
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
  // Makes the page believe that it has just been looked at again, which is the test's way to have
  // the app refresh its data.
  const comeBack = () => page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await startOnline(page);
  const rice = await fillShop(page);
  await page.goto('/online');
  await page.getByLabel('Opening cash').fill('500');
  await button('Open shift').click();
  await page.getByPlaceholder('Search or scan barcode').fill('rice');
  await button(/^Rice/).click();
  if ((viewport?.width ?? 0) < 900) await button(/^Review sale/).click();
  await button('Add discount').click();
  await button(/Promo/).click();

  // Too slow for a cashier who waits, but not for the catalogue.
  await page.route(/price-snapshot/, async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 5000));
    // After five seconds the page may have given up the request, and passing it on then throws.
    // That is expected here and must not fail the test.
    await route.fallback().catch(() => {});
  });
  await button('Charge 90.00').click();
  await comeBack();
  await expect(button('Queue offline sale · 90.00')).toBeVisible();
  await changePromo(page, 20);
  // Waits for the reply that carries the changed promo. It is set up before comeBack so that it
  // can't be missed, and finished() below waits for the whole body.
  const read = page.waitForResponse(
    async (reply) => reply.url().includes('/discount-types/for-module') && (await reply.text()).includes('Promo'),
  );
  await comeBack();
  await (await read).finished();
  // The till has now been sent 20 percent, which would make 80, but the customer was asked for 90.
  // The button has to keep the old amount.
  await button('Queue offline sale · 90.00').click();
  await expect(page.getByText('Queued offline · syncs when back online')).toBeVisible();
  await page.unroute(/price-snapshot/);
  await comeBack();
  await expect.poll(() => readBooks(page, rice)).toEqual({ sales: [90], stock: 49, drawer: 590 });
});

test('what was paid another way never becomes cash unseen: its method is switched off, then the connection drops', async ({
  page,
  context,
}) => {
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
  // A locator is looked up anew at each use, so this one serves both payment methods in turn.
  const reference = page.getByRole('textbox', { name: 'Reference no.' });
  await startOnline(page);
  await fillShop(page);
  await page.evaluate(() => shopApi?.post('/payment-methods', { name: 'Maya', type: 'ewallet' }));
  await page.goto('/online');
  await page.getByLabel('Opening cash').fill('500');
  await button('Open shift').click();
  await page.getByPlaceholder('Search or scan barcode').fill('rice');
  await button(/^Rice/).click();
  await button(/^Charge/).click();
  await page.getByRole('radio', { name: /^GCash/ }).click();
  await reference.fill('77');
  await page.evaluate(() => shopApi?.delete('/payment-methods/pm_gcash'));
  await button('Complete sale · 100.00').click();
  // With the chosen method gone, the till must not fall back to cash by itself: the sale is
  // stopped until the cashier picks another.
  await expect(button('Choose a payment method')).toBeDisabled();

  await page.getByRole('radio', { name: /^Maya/ }).click();
  await reference.fill('78');
  await page.getByLabel('AMOUNT', { exact: true }).fill('40');
  await button('Add ₱40.00 Maya · pay rest next').click();
  await context.setOffline(true);
  // The 40 paid before the connection dropped has to stay in sight under its own method, since the
  // rest of the sale can now be taken in cash.
  await expect(page.getByText('Entered before: Maya ₱40.00')).toBeVisible();
  await expect(button('Queue offline sale · 100.00')).toBeVisible();

  // The next day the methods can't be read, but the register still knows cash.
  await page.close();
  await context.setOffline(false);
  const next = await context.newPage();
  // 25 hours ahead, so that whatever was stored is more than a day old. The clock has to be set
  // before the page loads, or the app would start with the real time.
  await next.clock.install({ time: Date.now() + 25 * 3_600_000 });
  await next.route(/payment-methods/, (route) => route.abort());
  await next.goto('/online');
  await next.getByPlaceholder('Search or scan barcode').fill('rice');
  await next.getByRole('button', { name: /^Rice/ }).click();
  await next
    .getByRole('button', { name: /^Charge/ })
    .last()
    .click();
  await expect(next.getByRole('button', { name: /^Complete sale/ })).toBeEnabled();
});

/** Rice at 100.00, 50 in stock, and 10% off. */
function fillShop(page: Page): Promise<string> {
  // The stock and the promo are set up after the product, whose id the adjustment needs. That id
  // is returned so that readBooks can find the product later.
  return page.evaluate(async () => {
    const api = globalThis.shopApi;
    if (!api) throw new Error('The shop does not answer.');
    const { data } = await api.post('/products', { name: 'Rice', type: 'physical', selling_price: 100 });
    await api.post('/inventory/adjustments', { product_id: data.id, quantity: 50, reason: 'Opening stock' });
    await api.post('/discount-types', { name: 'Promo', type: 'percentage', value: 10, applies_to: 'transaction' });
    return data.id;
  });
}

function changePromo(page: Page, value: number): Promise<void> {
  // The function runs in the browser and can't see the variables here, so the value is handed over
  // as an argument.
  return page.evaluate(async (percent) => {
    const types = await shopApi?.get('/discount-types');
    // Looks the promo up by its name, so fillShop has to have run in this workspace.
    const promo = types?.data.data.find(({ name }: { name: string }) => name === 'Promo');
    await shopApi?.patch(`/discount-types/${promo.id}`, { value: percent });
  }, value);
}

/** What the server knows. */
function readBooks(page: Page, product: string) {
  return page.evaluate(async (id) => {
    const api = globalThis.shopApi;
    if (!api) throw new Error('The shop does not answer.');
    const get = async (path: string) => (await api.get(path)).data;
    // Takes the first shift in the list, which is enough because a test opens just one. The sales
    // are sorted by amount below, so the order in which they were uploaded doesn't matter.
    const [shift] = (await get('/pos/sessions')).data;
    const sales: { total_amount: number }[] = (await get('/pos/transactions')).data;
    const catalogue: { id: string; total_stock: number }[] = (await get('/pos/products/sync')).data;
    return {
      sales: sales.map(({ total_amount: total }) => total).toSorted((one, other) => one - other),
      stock: catalogue.find((row) => row.id === id)?.total_stock,
      drawer: (await get(`/pos/sessions/${shift.id}/summary`)).expected_cash,
    };
  }, product);
}
