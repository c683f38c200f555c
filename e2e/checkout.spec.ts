import { expect } from '@playwright/test';

import { leaveFor, pressBack, scan, startShop, test, unlock } from './shop';

test('a sale is paid in parts at the price of the moment, and its shift closes short', async ({ page }) => {
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
  const cash = page.getByLabel('CASH RECEIVED');
  await page.clock.install();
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
  const reference = page.getByLabel('Reference no.', { exact: true });
  // The next product is no reference.
  await reference.click();
  await scan(page, '4800000000125');
  await expect(page.getByText('was not added')).toBeVisible();
  await expect(reference).toHaveValue('');
  await reference.fill('7741');
  await leaveFor(page, '05:01');
  await unlock(page);
  await expect(reference).toHaveValue('7741');
  // Even someone who taps everything twice, or tries to leave too early, sees how the sale went.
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

test('a hasty second tap leaves the change in sight, and the next scan begins the next sale', async ({ page }) => {
  const SOAP = '4800000000125';
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
  await page.clock.install();
  await startShop(page);
  await page.evaluate(async (barcode) => {
    const service = { type: 'service', selling_price: 30 };
    await shopApi?.post('/products', { ...service, name: 'Haircut' });
    await shopApi?.post('/products', { ...service, name: 'Soap', barcode });
    await shopApi?.post('/pos/sessions/open', { terminal_id: 'local-terminal', opening_cash: 500 });
  }, SOAP);
  await page.goto('/online');
  await unlock(page);
  const search = page.getByPlaceholder('Search or scan barcode');
  await search.fill('hair');
  await button(/^Haircut/).click();
  await button(/^Charge/).click();
  await page.getByLabel('CASH RECEIVED').fill('50');
  const complete = button('Complete sale · 30.00');
  // Where the next button will appear.
  const { width = 0 } = (await complete.boundingBox()) ?? {};
  await complete.hover({ position: { x: 0.75 * width, y: 20 } });
  const tap = async () => {
    await page.mouse.down();
    await page.mouse.up();
  };
  // However slow the machine is, the next tap comes half a second after the sale.
  await page.clock.pauseAt(await page.evaluate(() => Date.now() + 10_000));
  await tap();
  const isOver = page.getByText('Sale complete');
  while (!(await isOver.isVisible())) await page.clock.runFor(1);
  await page.clock.runFor(100);
  await scan(page, SOAP);
  await expect(page.getByText('The change comes first')).toBeVisible();
  await page.clock.runFor(400);
  await tap();
  await page.clock.runFor(1000);
  await expect(page.getByText('CHANGE DUE')).toBeVisible();
  await scan(page, SOAP);
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await expect(search).toHaveValue('');
  await expect(button(/^Soap, 30.00, 1 in the cart/)).toBeVisible();
  await scan(page, SOAP);
  await expect(button(/^Soap, 30.00, 2 in the cart/)).toBeVisible();
});

test('the browser’s back button closes the payment first, and no cart is lost without a question', async ({ page }) => {
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
  await startShop(page);
  await page.evaluate(async () => {
    await shopApi?.post('/products', { name: 'Haircut', type: 'service', selling_price: 30 });
    await shopApi?.post('/pos/sessions/open', { terminal_id: 'local-terminal', opening_cash: 500 });
  });
  await page.goto('about:blank');
  await page.goto('/online');
  await unlock(page);
  await button(/^Haircut/).click();
  await button(/^Charge/).click();
  await expect(page.getByLabel('CASH RECEIVED')).toBeVisible();
  await pressBack(page);
  await expect(page.getByRole('dialog')).toHaveCount(0);

  const question = page.waitForEvent('dialog');
  void pressBack(page);
  await (await question).dismiss();
  await expect(button(/^Haircut, 30.00, 1 in the cart/)).toBeVisible();

  // An empty cart asks nothing.
  await button(/^Charge/).click();
  await button(/^Complete sale/).click();
  await button('Next sale').click();
  await pressBack(page);
  await expect(page).toHaveURL('about:blank');
});

test('a phone that is turned and turned back still shows the payment', async ({ page, viewport }) => {
  test.skip((viewport?.width ?? 0) >= 900, 'The cart has a sheet of its own on phones.');
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
  await startShop(page);
  await page.evaluate(async () => {
    await shopApi?.post('/products', { name: 'Haircut', type: 'service', selling_price: 30 });
    await shopApi?.post('/pos/sessions/open', { terminal_id: 'local-terminal', opening_cash: 500 });
  });
  await page.goto('/online');
  await unlock(page);
  await button(/^Haircut/).click();
  await button(/^Review sale/).click();
  await button(/^Charge/)
    .last()
    .click();
  await expect(button('Complete sale · 30.00')).toBeVisible();
  await page.setViewportSize({ width: 915, height: 412 });
  await expect(page.getByRole('dialog')).toHaveCount(1);
  await page.setViewportSize({ width: 412, height: 915 });
  await button('Complete sale · 30.00').click();
  await expect(page.getByText('Sale complete')).toBeVisible();
});
