import { expect, type Page } from '@playwright/test';

import { breakPath } from './account';
import { countPrintedFrames } from './printer';
import { button, openPage, startShop, test, unlock } from './shop';

const turnTo = (page: Page, tab: string) => page.getByRole('tab', { name: tab, exact: true }).click();

/** Past midnight in the shop, but still the day before in the browser's time zone. */
const HALF_PAST_MIDNIGHT = '2026-03-09T16:30:00.000Z';
const HALF_PAST_SEVEN = '2026-03-09T23:30:00.000Z';

test('one amount came in, one is owed, and every row opens the record behind it', async ({ page, viewport }) => {
  test.slow();
  const phone = (viewport?.width ?? 0) < 768;
  await page.clock.setFixedTime('2026-03-08T02:00:00.000Z');
  await startShop(page);
  await trade(page);
  await openPage(page, '/online/reports');
  const screen = page.getByRole('main', { name: 'Reports' });
  await expect(screen).toContainText(/Today · 03\/10\/2026/);
  await expect(screen).toContainText(
    `A trend needs at least two days. ${phone ? 'Switch to 7 days or 30 days.' : 'Choose an earlier first day.'}`,
  );
  await lookAtWeek(page, phone);

  for (const figure of [
    /TOTAL REVENUE₱115.80/,
    /NET PROFIT₱93.80After ₱12 expenses/,
    /COLLECTED₱105.80/,
    /OUTSTANDING A\/R₱85.05/,
    /Peak ₱56 \/ day/,
    phone ? /BY PAYMENT METHOD₱105.80/ : /PAYMENT METHODS BREAKDOWN₱106/,
    /Cash₱90.05.*GCash₱15.75/,
  ]) {
    await expect(screen).toContainText(figure);
  }
  await expect(button(page, 'Open Walk-in').filter({ hasText: 'SI-000002' })).toContainText(/03\/10\/2026.12:30.AM/);
  await expect(button(page, 'Open Aling Nena').filter({ hasText: 'Order' })).toContainText(
    /SO-000001.*03\/10\/2026.7:30.AM/,
  );

  await button(page, 'Open Walk-in').filter({ hasText: 'SI-000002' }).click();
  await expect(page.getByRole('dialog', { name: 'Transaction Details' })).toContainText('SI-000002');
  await page.keyboard.press('Escape');
  await button(page, 'Open Aling Nena').filter({ hasText: 'PAY-000001' }).click();
  await expect(page.getByRole('dialog', { name: 'Payment', exact: true })).toContainText('₱40.05');
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await turnTo(page, 'Voided only');
  await expect(button(page, 'Open Walk-in').filter({ hasText: 'SI-000004' })).toContainText('Voided');

  // By keyboard, which goes on from there.
  const expenses = page.getByRole('tab', { name: 'Expenses', exact: true });
  await expenses.press('Enter');
  await expect(screen).toContainText(/TOTAL SPEND₱12.00/);
  await expect(expenses).toBeFocused();
  await expect(button(page, 'Open Ice')).toContainText('03/10/2026');
  await button(page, 'Open Ice').click();
  await expect(page.getByRole('dialog')).toContainText('₱12.00');
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog')).toHaveCount(0);

  await turnTo(page, 'Inventory');
  await expect(screen).toContainText(/STOCK HEALTH1 SKU/);
  await expect(screen).toContainText(/Soap.*92 on hand/);
  await turnTo(page, 'Near expiry');
  await expect(screen).toContainText('Nothing to show');

  await turnTo(page, 'Aging');
  await expect(screen).toContainText(/TOTAL OUTSTANDING₱85.05/);
  await button(page, 'Open Aling Nena').filter({ hasText: 'SO-000001' }).click();
  await expect(page.getByRole('main', { name: 'SO-000001' })).toBeVisible();
  await page.goBack();
  await button(page, 'Open Aling Nena').filter({ hasText: 'On account' }).click();
  await expect(page.getByRole('main', { name: 'Aling Nena' })).toContainText('₱85.05');
  await page.goBack();

  await turnTo(page, 'Customers');
  await expect(screen).toContainText(/TOTAL OUTSTANDING₱85.05.*LARGEST BALANCE₱85.05Aling Nena/);
  await page.getByPlaceholder('Customer name or #…').fill('nobody');
  await expect(screen).toContainText('No customer matches that search.');
  await expect(screen).toContainText(/LARGEST BALANCE₱85.05/);

  await turnTo(page, 'Discounts');
  await expect(screen).toContainText(/TOTAL DISCOUNTS₱4.25.*TOP TYPEManual/);
  await expect(screen).toContainText(/SI-000002.*03\/10\/2026.12:30.AM/);
});

test('a report prints once, with everything that its filters leave, and says why it could not', async ({ page }) => {
  await countPrintedFrames(page);
  await startShop(page);
  await trade(page);
  await page.clock.setFixedTime('2026-03-10T02:00:00.000Z');
  await openPage(page, '/online/reports');
  const print = button(page, 'Print report');
  const paper = page.frameLocator('iframe[title="Printed document"]').locator('body');
  const printed = () => page.evaluate(() => globalThis.printedFrames);
  await expect(page.getByRole('main', { name: 'Reports' })).toContainText('COLLECTED₱55.80');

  await print.dblclick();
  await expect(paper).toContainText(/Total Revenue \(collected\)\s*₱55.80/);
  await expect(paper).toContainText(/SI-000002\s*03\/10\/2026 12:30 AM/);
  await expect(paper).toContainText(/SO-000001\s*03\/10\/2026 7:30 AM\s*Aling Nena/);
  await expect(print).toBeEnabled();
  expect(await printed()).toBe(1);

  await turnTo(page, 'Customers');
  const mend = await breakPath(page, '/reports/customers/balances');
  await print.click();
  await expect(page.getByText('Print failed')).toBeVisible();
  await mend();
  await page.getByPlaceholder('Customer name or #…').fill('nobody');
  await expect(page.getByText('No customer matches that search.')).toBeVisible();
  await print.click();
  await expect(paper).toContainText(/Only: “nobody”.*No records for this report\./s);
  expect(await printed()).toBe(2);
});

test('a sale made meanwhile is there at once, and a list that fails leaves the rest alone', async ({ page }) => {
  await page.clock.setFixedTime('2026-03-08T02:00:00.000Z');
  await startShop(page);
  await trade(page);
  await page.clock.setFixedTime('2026-03-10T02:00:00.000Z');
  await openPage(page, '/online/reports');
  const screen = page.getByRole('main', { name: 'Reports' });
  await expect(screen).toContainText(/COLLECTED₱55.80/);

  const mend = await breakPath(page, '/reports/sales/transactions');
  await page.getByPlaceholder('Reference or customer…').fill('SI');
  await expect(page.getByRole('alert')).toContainText('The disk is full');
  await expect(screen).toContainText(/COLLECTED₱55.80/);
  await mend();
  await page.getByText('Try again').click();
  await expect(button(page, 'Open Walk-in').first()).toBeVisible();

  // Half a minute later, the data still counts as fresh by its age.
  await page.clock.setFixedTime('2026-03-10T02:00:30.000Z');
  await openPage(page, '/online');
  await button(page, /^Soap/).click();
  await button(page, /^Charge/).click();
  await button(page, /^Complete sale/).click();
  await button(page, 'Next sale').click();
  await openPage(page, '/online/reports');
  await expect(screen).toContainText(/COLLECTED₱65.80/);

  // Someone who may only read reports can't open the records behind them.
  const bea = await hireBookkeeper(page);
  await page.clock.setFixedTime('2026-03-10T15:58:00.000Z');
  await page.reload();
  await unlock(page, bea);
  await openPage(page, '/online/reports');
  for (const tab of ['Sales', 'Expenses', 'Aging', 'Customers']) {
    await turnTo(page, tab);
    await expect(screen).toContainText(/Showing 1–\d/);
    await expect(button(page, /^Open /)).toHaveCount(0);
  }

  // The page is left open past midnight.
  await turnTo(page, 'Sales');
  await expect(screen).toContainText('Today · 03/10/2026');
  await page.clock.setFixedTime('2026-03-10T16:00:00.000Z');
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await expect(screen).toContainText('Today · 03/11/2026');
  await expect(screen).toContainText(/COLLECTED₱0.00/);
});

/** Gives a function that unlocks the device for her. */
async function hireBookkeeper(page: Page) {
  const bea = { name: 'Bea Cruz', pin: '5555' };
  await page.evaluate(async (person) => {
    const books = { name: 'Books', permission_ids: ['reports.read'] };
    const role = await shopApi?.post<{ data: { id: string } }>('/admin/roles', books);
    await shopApi?.post('/users/invite', { ...person, role_id: role?.data.data.id });
  }, bea);
  return bea;
}

async function lookAtWeek(page: Page, phone: boolean): Promise<void> {
  if (phone) await page.getByRole('tab', { name: '7 days' }).click();
  // The days may be picked in either order.
  else await page.getByRole('textbox', { name: 'To date' }).fill('03/04/2026');
}

/**
 * Soap is sold on two days, once at a discount and once paid by e-wallet. One sale is returned, one voided; an order is
 * partly paid, and its customer has an older debt.
 */
async function trade(page: Page): Promise<void> {
  await page.clock.setFixedTime('2026-03-08T02:00:00.000Z');
  const shop = await page.evaluate(async () => {
    const api = globalThis.shopApi;
    if (!api) throw new Error('The shop does not answer.');
    const { data: soap } = await api.post<{ id: string }>('/products', { name: 'Soap', selling_price: 10, unit: 'pc' });
    await api.post('/inventory/adjustments', { product_id: soap.id, quantity: 100, reason: 'count_correction' });
    const drawer = { terminal_id: 'local-terminal', opening_cash: 100 };
    const { data: shift } = await api.post<{ id: string }>('/pos/sessions/open', drawer);
    const items = [{ product_id: soap.id, quantity: 5, unit_price: 10 }];
    const payments = [{ payment_method_id: 'pm_cash', amount: 50 }];
    await api.post('/pos/transactions', { session_id: shift.id, items, payments });
    return { soap: soap.id, shift: shift.id };
  });

  await page.clock.setFixedTime(HALF_PAST_MIDNIGHT);
  await page.evaluate(async ({ soap, shift }) => {
    const sell = async (quantity: number, discount: number, method: string) => {
      const items = [{ product_id: soap, quantity, unit_price: 10, discount_amount: discount }];
      const payments = [{ payment_method_id: method, amount: quantity * 10 - discount }];
      const sale = { session_id: shift, items, payments };
      const reply = await shopApi?.post<{ id: string; items: { id: string }[] }>('/pos/transactions', sale);
      return { path: `/pos/transactions/${reply?.data.id}`, line: reply?.data.items[0]?.id };
    };
    await sell(2, 4.25, 'pm_gcash');
    const { path, line } = await sell(1, 0, 'pm_cash');
    const back = { pos_transaction_item_id: line, quantity_returned: 1, condition: 'good', is_restockable: true };
    await shopApi?.post(`${path}/returns`, { reason: 'customer_changed_mind', items: [back] });
    const wrong = await sell(3, 0, 'pm_cash');
    await shopApi?.post(`${wrong.path}/void-request`, { void_reason: 'Wrong goods' });
    await shopApi?.post(`${wrong.path}/void-approve`);
  }, shop);

  await page.clock.setFixedTime(HALF_PAST_SEVEN);
  await page.evaluate(async ({ soap }) => {
    const nena = await shopApi?.post<{ id: string }>('/customers', { type: 'company', company_name: 'Aling Nena' });
    const id = nena?.data.id;
    const items = [{ product_id: soap, quantity: 1, unit_price: 100.1 }];
    await shopApi?.post('/orders/complete', { customer_id: id, items });
    await shopApi?.post(`/payments/customers/${id}/allocate`, { payment_method_id: 'pm_cash', amount: 40.05 });
    await shopApi?.post(`/customers/${id}/credit/adjust`, { amount: 25, description: 'Old debt' });
    await shopApi?.post('/expenses', { description: 'Ice', amount: 12, expense_date: '2026-03-10' });
  }, shop);
}
