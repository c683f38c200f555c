import { expect, type Page } from '@playwright/test';

import { befallNextWrite, FAULTS, loseAnswer, NO_ANSWER } from './faults';
import { startOnline } from './online';
import { countPrintedFrames } from './printer';
import { button, openPage, test } from './shop';

const sheet = (page: Page, name: string) => page.getByRole('dialog', { name, exact: true });

/** On a phone, the rarer actions of an invoice are behind a button. */
async function choose(page: Page, action: string): Promise<void> {
  const more = button(page, 'More actions');
  await expect(more.or(button(page, action)).first()).toBeVisible();
  if (await more.isVisible()) await more.click();
  await button(page, action).click();
}

async function openInvoice(page: Page, no: string) {
  await openPage(page, '/online/invoices');
  await page.getByPlaceholder('Search invoice no.').fill(no);
  await expect(page.getByText('1 invoice', { exact: true })).toBeVisible();
  await button(page, /^Open Aling Nena/).click();
  const invoice = page.getByRole('main', { name: no });
  await expect(invoice).toBeVisible();
  return invoice;
}

/** Sells rice to Aling Nena: two sacks with shipping, then three without. Both orders are invoiced. */
async function fillShop(page: Page): Promise<void> {
  await page.evaluate(async () => {
    const api = shopApi!;
    const { data: nena } = await api.post('/customers', { type: 'company', company_name: 'Aling Nena' });
    const { data: rice } = await api.post('/products', { name: 'Rice sack', selling_price: 500 });
    const goods = { items: [{ product_id: rice.id, quantity: 10, unit_cost: 400 }], received_date: '2026-01-05' };
    const delivery = await api.post('/inventory/goods-receipts', goods);
    await api.post(`/inventory/goods-receipts/${delivery.data.data.id}/confirm`);
    for (const [quantity, shipping_amount] of [
      [2, 80.5],
      [3, 0],
    ]) {
      const items = [{ product_id: rice.id, quantity, unit_price: 500 }];
      const { data: order } = await api.post('/orders', { customer_id: nena.id, items, shipping_amount });
      await api.put(`/orders/${order.id}/status`, { status: 'confirmed' });
      await api.post(`/orders/${order.id}/invoice`);
    }
  });
}

/** Checks that orders, invoices, the customer's account and the dashboard agree on what is owed. */
async function expectOwed(page: Page, owed: number): Promise<void> {
  const books = await page.evaluate(async () => {
    const [orders, invoices, customers, dashboard] = await Promise.all(
      ['/orders', '/invoices', '/customers', '/dashboard'].map((path) => shopApi!.get(path)),
    );
    return [
      ...[orders, invoices].map((reply) =>
        reply?.data.data.reduce((sum: number, { amount_due: due }: { amount_due: number }) => sum + due, 0),
      ),
      customers?.data.data[0].current_balance,
      dashboard?.data.summary.outstanding_ar,
    ];
  });
  expect(books).toEqual(books.map(() => owed));
}

test('an invoice is printed and half paid, another is voided after approval, and the books agree', async ({ page }) => {
  await countPrintedFrames(page);
  await startOnline(page);
  await fillShop(page);
  await expectOwed(page, 2580.5);
  const invoice = await openInvoice(page, 'INV-000001');
  await expect(invoice).toContainText(/Sent.*Balance due₱1,080.50.*Shipping.*₱80.50.*Total₱1,080.50/s);

  await button(page, 'Print or share').click();
  await button(page, 'Invoice · with header').click();
  const paper = page.frameLocator('iframe');
  await expect(paper.getByText('SALES INVOICE')).toBeAttached();
  await expect(paper.locator('.grand').first()).toContainText('₱1,080.50');
  expect(await page.evaluate(() => globalThis.printedFrames)).toBe(1);
  await expect(sheet(page, 'Print')).toHaveCount(0);

  await button(page, 'Collect payment').click();
  const payment = sheet(page, 'Collect Payment');
  await payment.getByRole('textbox', { name: 'Amount', exact: true }).fill('540.25');
  await payment.getByRole('button', { name: 'Collect Payment' }).click();
  await button(page, 'Done').click();
  await expect(invoice).toContainText(/Partial.*₱540.25 paid of ₱1,080.50/s);
  await expectOwed(page, 2040.25);

  const other = await openInvoice(page, 'INV-000002');
  await choose(page, 'Request void');
  await page.getByLabel('Reason for voiding this invoice').fill('Entered twice');
  await sheet(page, 'Request void').getByRole('button', { name: 'Request void' }).dblclick();
  await expect(other).toContainText(/Void Pending.*Void pending approval — Entered twice/s);
  await expect(button(page, 'Request void')).toHaveCount(0);
  await expectOwed(page, 2040.25);

  await openPage(page, '/online/approvals');
  await button(page, /^Open INV-000002/).click();
  await expect(sheet(page, 'Invoice void')).toContainText(/Amount₱1,500.00.*Entered twice/s);
  await sheet(page, 'Invoice void').getByRole('button', { name: 'Approve' }).click();
  await expect(page.getByText('Nothing to review')).toBeVisible();
  await expectOwed(page, 540.25);
  await expect(await openInvoice(page, 'INV-000002')).toContainText(/Void.*Voided amount₱1,500.00.*Voided.*Reversed/s);
});

test('pages that are left open go on with the new day', async ({ page }) => {
  await startOnline(page);
  await fillShop(page);
  const waitDays = async (days: number) => {
    await page.clock.setFixedTime(Date.now() + days * 86_400_000);
    await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  };
  await openPage(page, '/online/orders');
  await expect(page.getByText('2 orders')).toBeVisible();
  await waitDays(1);
  await expect(page.getByText('0 orders')).toBeVisible();

  const invoice = await openInvoice(page, 'INV-000001');
  await expect(invoice).toContainText('Due in 29 days');
  await waitDays(40);
  await expect(invoice).toContainText('10 days overdue');
});

for (const { name, befall } of FAULTS) {
  test(`a void request and a payment exist once when ${name}`, async ({ page }) => {
    await startOnline(page);
    await fillShop(page);

    const invoice = await openInvoice(page, 'INV-000002');
    await choose(page, 'Request void');
    await page.getByLabel('Reason for voiding this invoice').fill('Entered twice');
    const send = sheet(page, 'Request void').getByRole('button', { name: 'Request void' });
    await befallNextWrite(page, /void-request/, befall);
    await send.click();
    await expect(page.getByText(NO_ANSWER)).toBeVisible();
    await send.click();
    await expect(invoice).toContainText('Void Pending');

    await openInvoice(page, 'INV-000001');
    await button(page, 'Collect payment').click();
    const payment = sheet(page, 'Collect Payment');
    await payment.getByRole('textbox', { name: 'Amount', exact: true }).fill('500');
    await befallNextWrite(page, /payments\/invoices/, befall);
    await payment.getByRole('button', { name: 'Collect Payment' }).click();
    await expect(page.getByText(NO_ANSWER)).toBeVisible();
    await payment.getByRole('button', { name: 'Collect Payment' }).click();
    await button(page, 'Done').click();
    await expectOwed(page, 2080.5);
    const counts = await page.evaluate(async () => {
      const [approvals, payments] = await Promise.all(
        ['/approvals', '/payments/collections'].map((path) => shopApi!.get(path)),
      );
      return [approvals?.data.total, payments?.data.total];
    });
    expect(counts).toEqual([1, 1]);
  });
}

test('a payment that was given up after a lost answer shows, and a changed one asks before it is taken too', async ({
  page,
}) => {
  await startOnline(page);
  await fillShop(page);
  const payment = sheet(page, 'Collect Payment');
  const amount = payment.getByRole('textbox', { name: 'Amount', exact: true });
  const invoice = await openInvoice(page, 'INV-000001');
  await button(page, 'Collect payment').click();
  await amount.fill('1000');
  await befallNextWrite(page, /payments\/invoices/, loseAnswer);
  await payment.getByRole('button', { name: 'Collect Payment' }).click();
  await expect(page.getByText(NO_ANSWER)).toBeVisible();
  await payment.getByRole('button', { name: 'Cancel' }).click();
  await button(page, 'Discard and leave').click();
  await expect(invoice).toContainText('₱1,000.00 paid of ₱1,080.50');

  await button(page, 'Collect payment').click();
  await amount.fill('50');
  await befallNextWrite(page, /payments\/invoices/, loseAnswer);
  await payment.getByRole('button', { name: 'Collect Payment' }).click();
  await expect(amount).toBeEditable();
  await amount.fill('20');
  await payment.getByRole('button', { name: 'Collect Payment' }).click();
  const question = sheet(page, 'The last try was not answered');
  await expect(question).toContainText('It may have been recorded');
  await question.getByRole('button', { name: 'Cancel' }).click();
  await amount.fill('50');
  await payment.getByRole('button', { name: 'Collect Payment' }).click();
  await expect(sheet(page, 'Payment Recorded')).toContainText('₱50.00');
  await button(page, 'Done').click();
  await expect(invoice).toContainText('₱1,050.00 paid of ₱1,080.50');
});

test('an approval whose answer got lost counts as given', async ({ page }) => {
  await startOnline(page);
  await fillShop(page);
  await page.evaluate(async () => {
    const { data: invoices } = await shopApi!.get('/invoices');
    await shopApi!.post(`/invoices/${invoices.data[0].id}/void-request`, { void_reason: 'Entered twice' });
  });
  await openPage(page, '/online/approvals');
  await button(page, /^Open INV-/).click();
  await page.route(/void-requests/, loseAnswer, { times: 1 });
  await sheet(page, 'Invoice void').getByRole('button', { name: 'Approve' }).click();
  await expect(page.getByText('Nothing to review')).toBeVisible();
});
