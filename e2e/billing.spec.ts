import { expect, type Locator, type Page } from '@playwright/test';

import { befallNextWrite, FAULTS, loseAnswer, NO_ANSWER } from './faults';
import { startOnline } from './online';
import { button, scan, test } from './shop';

const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true });

/** Soap at 25.00, and Nena, who may owe 1,000.00. */
async function stockShop(page: Page) {
  return page.evaluate(async () => {
    const api = globalThis.shopApi;
    if (!api) throw new Error('The shop does not answer.');
    const { data: soap } = await api.post('/products', {
      name: 'Soap bar',
      selling_price: 25,
      barcode: '480000000024',
    });
    await api.post('/inventory/adjustments', { product_id: soap.id, quantity: 20, reason: 'Opening stock' });
    const { data: nena } = await api.post('/customers', {
      type: 'company',
      company_name: 'Aling Nena',
      credit_limit: 1000,
    });
    return { soap: soap.id as string, nena: nena.id as string };
  });
}

async function addSoap(page: Page): Promise<void> {
  const isPhone = (page.viewportSize()?.width ?? 0) < 900;
  if (isPhone) await button(page, 'Add item').click();
  await page.getByRole('textbox', { name: isPhone ? 'Search products' : 'Search products to add' }).fill('soap');
  await button(page, /^Soap bar/)
    .last()
    .click();
}

const sumOwed = (documents: { amount_due: number }[]) => documents.reduce((sum, { amount_due: due }) => sum + due, 0);

function read(page: Page, ...paths: string[]) {
  return page.evaluate(
    (wanted) => Promise.all(wanted.map(async (path) => (await globalThis.shopApi?.get(path))?.data)),
    paths,
  );
}

/** What is still owed according to the server's invoices, its orders and the customer's account. */
async function owed(page: Page, customer: string): Promise<number[]> {
  const [invoices, orders, account] = await read(page, '/invoices?payable=1', '/orders', `/customers/${customer}`);
  return [sumOwed(invoices.data), sumOwed(orders.data), account.outstanding_balance];
}

test('an order with shipping is confirmed, invoiced and half paid, and every page owes the same', async ({ page }) => {
  await startOnline(page);
  const { nena } = await stockShop(page);
  await page.goto(`/online/order-new?customerId=${nena}`);
  await addSoap(page);
  await button(page, 'Add').click();
  await field(page, 'Shipping').fill('150.25');
  await expect(page.getByText('₱175.25').first()).toBeVisible();
  await button(page, 'Draft').click();
  await expect(page.getByText('Draft SO-000001 saved')).toBeVisible();

  await button(page, 'Confirm order').click();
  await expect(page.getByText('Stock is deducted and the order is locked.', { exact: false })).toBeVisible();
  await page.getByRole('dialog').getByRole('button', { name: 'Confirm order' }).click();
  await button(page, 'Generate invoice').click();
  await expect(page.getByText('Invoice generated')).toBeVisible();
  await expect(page.getByText('INV-000001').first()).toBeVisible();

  await button(page, 'Collect payment').click();
  const sheet = page.getByRole('dialog', { name: 'Collect Payment' });
  await expect(sheet.getByText('INV-000001')).toBeVisible();
  await sheet.getByRole('textbox', { name: 'Amount', exact: true }).fill('87.62');
  await sheet.getByRole('button', { name: 'Collect Payment' }).dblclick();
  await button(page, 'Done').click();
  const due = '₱87.63';
  await expect(page.getByText(`${due} due`)).toBeVisible();
  expect(await owed(page, nena)).toEqual([87.63, 87.63, 87.63]);

  await page.getByRole('tab', { name: /^Invoices/ }).click();
  await button(page, /^(Open )?INV-000001/)
    .first()
    .click();
  await expect(page).toHaveURL(/online\/invoice\//);
  await expect(page.getByText(due).last()).toBeVisible();
  await page.goto(`/online/customer/${nena}`);
  await expect(page.getByRole('main', { name: 'Aling Nena' })).toContainText(due);
  await page.goto('/online/dashboard');
  await expect(page.getByText('Outstanding A/R').locator('../../..')).toContainText(due);
});

test('the register sells to an account with shipping, and shows the invoice', async ({ page }) => {
  await startOnline(page);
  const { nena } = await stockShop(page);
  await page.goto('/online');
  await field(page, 'Opening cash').fill('500');
  await button(page, 'Open shift').click();
  await page.getByPlaceholder('Search or scan barcode').fill('soap');
  await button(page, /^Soap bar/).click();
  if ((page.viewportSize()?.width ?? 0) < 900) await button(page, /^Review sale/).click();
  await button(page, 'Browse customers').click();
  await button(page, /^Aling Nena/).click();
  await button(page, 'Complete order 25.00').click();
  await expect(page.getByText('Aling Nena · 1 item · invoice on save')).toBeVisible();
  await page.getByRole('radio', { name: 'Pay now' }).click();
  await page.getByRole('radio', { name: /^Cash/ }).click();
  // A scan types no amount: that still follows what is due.
  await field(page, 'CASH RECEIVED').click();
  await scan(page, '480000000024');
  await field(page, 'Shipping').fill('40.5');
  await expect(field(page, 'CASH RECEIVED')).toHaveValue('65.50');
  await page.getByRole('radio', { name: 'Charge to account' }).click();
  await expect(page.getByText(/^₱65.50 goes on Aling Nena’s account/)).toBeVisible();
  await button(page, 'Create invoice · 65.50').dblclick();
  await expect(page.getByText('Invoice INV-000001 created')).toBeVisible();
  expect(await owed(page, nena)).toEqual([65.5, 65.5, 65.5]);
  await button(page, 'View invoice').click();
  await expect(page).toHaveURL(/online\/invoice\//);
  await expect(page.getByText('₱65.50').first()).toBeVisible();
});

for (const { name, befall } of FAULTS) {
  test(`an order, a return and a payment exist once when ${name}`, async ({ page }) => {
    test.slow();
    await startOnline(page);
    const { nena } = await stockShop(page);
    const keys: (string | null)[] = [];
    page.on('request', async (request) => {
      if (request.method() === 'POST') keys.push(await request.headerValue('idempotency-key'));
    });
    /** Gets no answer, and is pressed again: all tries carry the same key. */
    const sendAgain = async (path: RegExp, send: Locator) => {
      await befallNextWrite(page, path, befall);
      keys.length = 0;
      await send.click();
      await expect(page.getByText(NO_ANSWER)).toBeVisible();
      await expect(page.getByText('Online', { exact: true }).first()).toBeVisible();
      await send.click();
      await expect.poll(() => keys.length).toBe(3);
      expect(keys[0]).toBeTruthy();
      expect(new Set(keys).size).toBe(1);
    };

    await page.goto(`/online/order-new?customerId=${nena}`);
    await addSoap(page);
    await addSoap(page);
    await sendAgain(/orders\/complete$/, button(page, 'Create order'));
    await expect(page).toHaveURL(/online\/invoice\//);

    await page.goto(`/online/customer/${nena}`);
    await button(page, 'Collect Payment').click();
    const payment = page.getByRole('dialog', { name: 'Collect Payment' });
    await payment.getByRole('switch', { name: /^Apply across/ }).click();
    await payment.getByRole('textbox', { name: 'Amount', exact: true }).fill('10');
    await sendAgain(/allocate$/, payment.getByRole('button', { name: 'Collect Payment' }));
    await button(page, 'Done').click();
    expect(await owed(page, nena)).toEqual([40, 40, 40]);

    const [orders] = await read(page, '/orders');
    await page.goto(`/online/order/${orders.data[0].id}`);
    await expect(button(page, 'Collect payment')).toBeVisible();
    const more = button(page, 'More actions');
    if (await more.isVisible()) await more.click();
    await button(page, 'Process return').click();
    const goods = page.getByRole('dialog', { name: 'Return items' });
    await goods.getByRole('textbox', { name: 'Quantity of Soap bar' }).fill('1');
    await sendAgain(/returns$/, goods.getByRole('button', { name: 'Return ₱25.00' }));
    await expect(goods).toHaveCount(0);

    const records = await read(page, '/orders', '/returns', '/payments/collections');
    expect(records.map(({ total }) => total)).toEqual([1, 1, 1]);
  });
}

test('an order that was changed after a lost answer asks before it is sent as well', async ({ page }) => {
  await startOnline(page);
  const { nena } = await stockShop(page);
  await page.goto(`/online/order-new?customerId=${nena}`);
  await addSoap(page);
  await befallNextWrite(page, /orders\/complete$/, loseAnswer);
  await button(page, 'Create order').click();
  await expect(page.getByText(NO_ANSWER)).toBeVisible();
  // The same goods, but only held for her.
  await button(page, 'Draft').click();
  await expect(page.getByText('The last try was not answered')).toBeVisible();
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click();
  expect(await owed(page, nena)).toEqual([25, 25, 25]);
  await addSoap(page);
  await button(page, 'Create order').click();
  await button(page, 'Send this as well').click();
  await expect(page).toHaveURL(/online\/invoice\//);
  expect(await owed(page, nena)).toEqual([75, 75, 75]);
});
