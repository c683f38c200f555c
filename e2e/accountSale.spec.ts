import { expect, type Page } from '@playwright/test';

import { button, hireBen, OWNER, startShop, test, unlock } from './shop';

const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true });

/** Nena buys at wholesale prices and has a credit limit of 1,000.00. */
async function stockShop(page: Page) {
  return page.evaluate(async () => {
    const api = globalThis.shopApi;
    if (!api) throw new Error('The shop does not answer.');
    const { data: levels } = await api.get('/price-levels');
    const wholesale = levels.data.find(({ name }: { name: string }) => name === 'Wholesale').id;
    const { data: soap } = await api.post('/products', {
      name: 'Soap bar',
      selling_price: 25,
      price_levels: [{ price_level_id: wholesale, price: 20.5 }],
    });
    await api.post('/inventory/adjustments', { product_id: soap.id, quantity: 20, reason: 'Opening stock' });
    const { data: nena } = await api.post('/customers', {
      type: 'company',
      company_name: 'Aling Nena',
      credit_limit: 1000,
      preferred_price_level_id: wholesale,
    });
    await api.post('/payment-methods', { name: 'Check', type: 'check' });
    const { data: shift } = await api.post('/pos/sessions/open', { terminal_id: 'local-terminal', opening_cash: 500 });
    return { soap: soap.id as string, nena: nena.id as string, shift: shift.id as string };
  });
}

type Ids = Awaited<ReturnType<typeof stockShop>>;

/** What the shop's books say of it all. */
function books(page: Page, ids: Ids) {
  return page.evaluate(async ({ soap, nena, shift }) => {
    const api = globalThis.shopApi;
    const read = async (path: string) => (await api?.get(path))?.data;
    const { data: orders } = await read('/orders');
    const { total, payment_status: paid } = orders[0] ?? {};
    const summary = await read(`/pos/sessions/${shift}/summary`);
    return {
      orders: orders.length,
      last: [total, paid],
      owes: (await read(`/customers/${nena}`)).outstanding_balance,
      stock: Number((await read(`/products/${soap}`)).total_stock),
      cash: (summary.data ?? summary).expected_cash,
    };
  }, ids);
}

/** The cart is always open beside the products. */
async function openCart(page: Page): Promise<void> {
  if ((page.viewportSize()?.width ?? 0) < 900) await button(page, /^Review sale/).click();
}

async function ringUpFor(page: Page, customer: string): Promise<void> {
  await button(page, /^Soap bar/).click();
  await openCart(page);
  await button(page, 'Browse customers').click();
  await button(page, new RegExp(`^${customer}`)).click();
  await button(page, 'Complete order 20.50').click();
}

test('a customer buys on account, with cash and by check, and the books agree', async ({ page }) => {
  test.slow();
  await startShop(page);
  const ids = await stockShop(page);
  await page.goto('/online');
  await unlock(page);

  await ringUpFor(page, 'Aling Nena');
  await expect(page.getByText(/^₱20.50 goes on Aling Nena’s account. Credit left .*: ₱979.50.$/)).toBeVisible();
  await button(page, 'Complete order · 20.50').dblclick();
  await expect(page.getByText('Order SO-000001 completed')).toBeVisible();
  expect(await books(page, ids)).toEqual({ orders: 1, last: [20.5, 'unpaid'], owes: 20.5, stock: 19, cash: 500 });
  await button(page, 'Next sale').click();

  await ringUpFor(page, 'Aling Nena');
  await expect(page.getByText('₱979.50', { exact: true })).toBeVisible();
  await page.getByRole('radio', { name: 'Pay now' }).click();
  await page.getByRole('radio', { name: /^Cash/ }).click();
  await page.getByLabel('CASH RECEIVED').fill('50');
  await button(page, 'Complete order · 20.50').click();
  await expect(page.getByLabel('Order SO-000002 completed, Aling Nena, Change due 29.50 pesos')).toBeVisible();
  expect(await books(page, ids)).toEqual({ orders: 2, last: [20.5, 'paid'], owes: 20.5, stock: 18, cash: 520.5 });
  await button(page, 'Next sale').click();

  await ringUpFor(page, 'Aling Nena');
  await page.getByRole('radio', { name: 'Pay now' }).click();
  await page.getByRole('radio', { name: /^Check/ }).click();
  await page.getByLabel('AMOUNT', { exact: true }).fill('10');
  await field(page, 'Bank name').fill('Island Savings Bank');
  await field(page, 'Account name').fill('Nena Reyes');
  await field(page, 'Account no.').fill('0012');
  await field(page, 'Check no.').fill('77');
  await expect(button(page, 'Fill check date')).toBeDisabled();
  await button(page, 'Pick check date from calendar').click();
  await button(page, 'Today').click();

  // Others have bought the last of it in the meantime: nothing that was typed is lost, and nothing is written.
  const adjust = (quantity: number) =>
    page.evaluate((body) => globalThis.shopApi?.post('/inventory/adjustments', { ...body, reason: 'Counted again' }), {
      product_id: ids.soap,
      quantity,
    });
  await adjust(-18);
  await button(page, 'Complete order · 20.50').click();
  await expect(page.getByText('Insufficient stock for Soap bar: have 0, need 1')).toBeVisible();
  await expect(field(page, 'Check no.')).toHaveValue('77');
  expect(await books(page, ids)).toMatchObject({ orders: 2, owes: 20.5, stock: 0, cash: 520.5 });
  await adjust(18);
  await button(page, 'Complete order · 20.50').click();
  await expect(page.getByText('Order SO-000003 completed')).toBeVisible();
  await expect(page.getByText('Could not create the order')).toHaveCount(0);
  expect(await books(page, ids)).toEqual({ orders: 3, last: [20.5, 'partial'], owes: 31, stock: 17, cash: 520.5 });
  await button(page, 'View order').click();
  await expect(page).toHaveURL(new RegExp('/online/order/'));
});

test('a new customer is created at the checkout and buys at once', async ({ page }) => {
  await startShop(page);
  const ids = await stockShop(page);
  await page.goto('/online');
  await unlock(page);
  await button(page, /^Soap bar/).click();
  await openCart(page);

  // The form lies over the picker, and the picker over the cart: each step back closes one of them.
  await button(page, 'Browse customers').click();
  await button(page, 'New customer').click();
  await expect(button(page, 'Create Customer')).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(button(page, 'Create Customer')).toHaveCount(0);
  await expect(page.getByPlaceholder('Search customers')).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(page.getByPlaceholder('Search customers')).toHaveCount(0);

  await button(page, 'Charge 25.00').click();
  await button(page, 'Select customer account').click();
  await button(page, 'Close').click();
  await expect(button(page, 'Complete sale · 25.00')).toBeVisible();
  await button(page, 'Select customer account').click();
  await page.getByPlaceholder('Search customers').last().fill('Luz Reyes');
  await button(page, 'New customer “Luz Reyes”').click();
  // Credit notes that can't be read are reported, not silently missing.
  const loss = await page.evaluate(() =>
    globalThis.shopApi?.interceptors.request.use((request) => {
      if (request.url?.endsWith('applicable-credits')) throw new Error('No answer');
      return request;
    }),
  );
  await button(page, 'Create Customer').click();
  const retry = button(page, 'Tap to retry');
  await expect(retry).toBeVisible();
  await page.evaluate((id) => globalThis.shopApi?.interceptors.request.eject(id ?? 0), loss);
  await retry.click();
  await expect(retry).toHaveCount(0);
  await button(page, 'Complete order · 25.00').click();
  await expect(page.getByText('Order SO-000001 completed')).toBeVisible();
  await expect(page.getByText('Luz Reyes').last()).toBeVisible();
  expect(await books(page, ids)).toEqual({ orders: 1, last: [25, 'unpaid'], owes: 0, stock: 19, cash: 500 });
});

test('a cashier who may not take orders is offered no customers, and requests none', async ({ page }) => {
  const asked: string[] = [];
  await page.exposeFunction('noteRequest', (url: string) => asked.push(url));
  await page.addInitScript(() => {
    let api: typeof globalThis.shopApi;
    Object.defineProperty(globalThis, 'shopApi', {
      get: () => api,
      set: (given: NonNullable<typeof api>) => {
        api = given;
        given.interceptors.request.use((request) => {
          (globalThis as unknown as { noteRequest: (url?: string) => void }).noteRequest(request.url);
          return request;
        });
      },
    });
  });
  await startShop(page);
  const { shift } = await stockShop(page);
  const ben = await hireBen(page);
  await page.goto('/online');
  asked.length = 0;
  await unlock(page, ben);
  await page.getByLabel('Opening cash').fill('500');
  await button(page, 'Open shift').click();
  await page.getByLabel('Counted cash in drawer').fill('480');
  await page.getByLabel('Administrator PIN').fill(OWNER.pin);
  await button(page, 'Close their shift & open mine').click();
  await button(page, /^Soap bar/).click();
  await openCart(page);
  await expect(button(page, 'Browse customers')).toBeDisabled();
  await button(page, /^Charge/)
    .last()
    .click();
  await expect(button(page, 'Complete sale · 25.00')).toBeVisible();
  await expect(button(page, 'Select customer account')).toHaveCount(0);
  expect(asked).toContain('/pos/quote');
  expect(asked.filter((url) => url.startsWith('/customers'))).toEqual([]);
  const closed = await page.evaluate((id) => shopApi?.get(`/pos/sessions/${id}`), shift);
  expect(closed?.data.data).toMatchObject({ closing_cash: 480, cash_variance: -20 });
});
