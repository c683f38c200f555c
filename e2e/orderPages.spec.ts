import { expect, type Locator, type Page } from '@playwright/test';

import { sign } from './account';
import { countPrintedFrames } from './printer';
import { button, openPage, OWNER, startShop, test, unlock } from './shop';

const CLERK = { name: 'Cora Reyes', pin: '5555' };

const sheet = (page: Page, name: string) => page.getByRole('dialog', { name, exact: true });
const turnTo = (page: Page, tab: string) => page.getByRole('tab', { name: new RegExp(`^${tab}`) }).click();

async function open(page: Page, path: string, user = OWNER): Promise<void> {
  await page.goto(path);
  await unlock(page, user);
}

/** On a phone, the rarer actions of an order are behind a button. */
async function choose(page: Page, action: string | RegExp): Promise<void> {
  const more = button(page, 'More actions');
  await expect(more.or(button(page, action)).first()).toBeVisible();
  if (await more.isVisible()) await more.click();
  await button(page, action).click();
}

/** Ten sacks of rice, a clerk, and a customer who ordered two sacks for 500.00, less 50.00. Gives the order's id. */
function takeOrder(page: Page, limit?: number): Promise<string> {
  return page.evaluate(
    async ([clerk, credit_limit]) => {
      const api = shopApi!;
      const nena = { type: 'company', company_name: 'Aling Nena', credit_limit };
      const { data: customer } = await api.post('/customers', nena);
      const { data: rice } = await api.post('/products', { name: 'Rice sack', selling_price: 500 });
      const goods = { items: [{ product_id: rice.id, quantity: 10, unit_cost: 400 }], received_date: '2026-01-05' };
      const delivery = await api.post('/inventory/goods-receipts', goods);
      await api.post(`/inventory/goods-receipts/${delivery.data.data.id}/confirm`);
      const permission_ids = ['orders.read', 'orders.return'];
      const role = await api.post('/admin/roles', { name: 'Delivery', permission_ids });
      await api.post('/users/invite', { ...clerk, role_id: role.data.data.id });
      const discount = { discount_type: 'fixed_amount', discount_value: 50 };
      const items = [{ product_id: rice.id, quantity: 2, unit_price: 500, ...discount }];
      return (await api.post('/orders', { customer_id: customer.id, items })).data.id;
    },
    [CLERK, limit] as const,
  );
}

/** What is on hand, and what the customer owes. */
function books(page: Page) {
  return page.evaluate(async () => {
    const [stock, customers] = await Promise.all(['/inventory', '/customers'].map((path) => shopApi!.get(path)));
    return [stock?.data.data[0].qty_on_hand, customers?.data.data[0].current_balance];
  });
}

test('a draft is confirmed, printed, half paid and partly returned, and the books agree each time', async ({
  page,
}) => {
  test.slow();
  await countPrintedFrames(page);
  await startShop(page);
  const id = await takeOrder(page, 5000);
  await open(page, '/online/orders');
  await button(page, /^Open Aling Nena/).click();
  const order = page.getByRole('main', { name: 'SO-000001' });
  await expect(order).toContainText(/Draft.*Balance due₱950.00/s);
  await expect(order).toContainText(/This order.*₱950.00.*Available after.*₱4,050.00/s);
  expect(await books(page)).toEqual([10, 0]);

  await button(page, 'Confirm order').click();
  await sheet(page, 'Confirm order — this is final').getByRole('button', { name: 'Confirm order' }).dblclick();
  await expect(page.getByText('SO-000001 confirmed')).toBeVisible();
  await expect(order).toContainText('₱950.00 due');
  await expect(order).not.toContainText('Available after');
  expect(await books(page)).toEqual([8, 950]);

  await button(page, 'Print').click();
  await button(page, 'Print delivery receipt').click();
  const paper = page.frameLocator('iframe');
  await expect(paper.getByText('DELIVER TO')).toBeAttached();
  await expect(paper.locator('.grand')).toContainText('₱950.00');
  expect(await page.evaluate(() => globalThis.printedFrames)).toBe(1);

  await button(page, 'Collect payment').click();
  const payment = sheet(page, 'Collect Payment');
  await payment.getByRole('textbox', { name: 'Amount', exact: true }).fill('475');
  await sign(page);
  await payment.getByRole('button', { name: 'Collect Payment' }).click();
  await button(page, 'Done').click();
  await expect(order).toContainText(/Partial.*₱475.00 due/s);
  expect(await books(page)).toEqual([8, 475]);
  await turnTo(page, 'Payments');
  await button(page, /Cash/).click();
  await expect(sheet(page, 'Payment')).toContainText(/PAY-000001.*SO-000001/s);
  await sheet(page, 'Payment').getByRole('button', { name: 'Close' }).click();

  await choose(page, 'Process return');
  const goods = sheet(page, 'Return items');
  await expect(goods.getByRole('button', { name: 'Pick items to return' })).toBeDisabled();
  await goods.getByRole('textbox', { name: 'Quantity of Rice sack' }).fill('3');
  await expect(goods).toContainText('Only 2 left to return.');
  await goods.getByRole('textbox', { name: 'Quantity of Rice sack' }).fill('1');
  await goods.getByRole('button', { name: 'Return ₱475.00' }).dblclick();
  await expect(page.getByText('Return RET-000001 done')).toBeVisible();
  await expect(goods).toHaveCount(0);
  await expect(order).toContainText(/Partially Returned.*1 return · ₱475.00 returned.*Settled/s);
  expect(await books(page)).toEqual([9, 0]);

  await openPage(page, '/online/orders');
  await expect(button(page, /^Open Aling Nena/)).toContainText(/SO-000001.*Paid.*₱950.00/s);
  await openPage(page, '/online/returns');
  await button(page, /^Open RET-000001/).click();
  await expect(page).toHaveURL(new RegExp(`/online/order/${id}$`));

  await button(page, 'View Aling Nena').click();
  await turnTo(page, 'Sales');
  await button(page, /^Open SO-000001/).click();
  await expect(page).toHaveURL(new RegExp(`/online/order/${id}$`));
  await openPage(page, '/online/payments');
  await button(page, /^Open Aling Nena/).click();
  await sheet(page, 'Payment')
    .getByRole('button', { name: /SO-000001/ })
    .click();
  await expect(page).toHaveURL(new RegExp(`/online/order/${id}$`));
});

test('a clerk’s return waits until a manager approves it, and a held customer gets no order', async ({ page }) => {
  test.slow();
  await startShop(page);
  const id = await takeOrder(page, 900);
  await open(page, `/online/order/${id}`);
  const order = page.getByRole('main', { name: 'SO-000001' });
  await expect(order).toContainText('over credit by ₱50.00');
  await expect(button(page, 'Confirm order')).toBeDisabled();
  await page.evaluate(async () => {
    const api = shopApi!;
    const { id: customer } = (await api.get('/customers')).data.data[0];
    await api.put(`/customers/${customer}`, { type: 'company', company_name: 'Aling Nena', credit_limit: 5000 });
    await api.post(`/customers/${customer}/credit/hold`, { hold: true, reason: 'Bounced check' });
  });
  await open(page, `/online/order/${id}`);
  await expect(order).toContainText('customer is on credit hold');
  await page.evaluate(async (orderId) => {
    const api = shopApi!;
    const { id: customer } = (await api.get('/customers')).data.data[0];
    await api.post(`/customers/${customer}/credit/hold`, { hold: false, reason: 'Paid in cash' });
    await api.put(`/orders/${orderId}/status`, { status: 'confirmed' });
  }, id);

  await open(page, `/online/order/${id}`, CLERK);
  for (const sacks of [1, 1]) {
    await choose(page, 'Process return');
    await page.getByRole('textbox', { name: 'Quantity of Rice sack' }).fill(String(sacks));
    const condition = page.getByRole('radiogroup', { name: 'Condition of Rice sack' });
    await condition.getByRole('radio', { name: 'Damaged' }).click();
    await page.getByRole('radio', { name: /^Issue credit note/ }).click();
    await button(page, 'Return ₱475.00').click();
    await expect(page.getByText('Return pending approval').last()).toBeVisible();
    await expect(sheet(page, 'Return items')).toHaveCount(0);
  }
  expect(await books(page).catch(() => null)).toBeNull();

  await open(page, `/online/order/${id}`);
  expect(await books(page)).toEqual([8, 950]);
  await expect(order).toContainText('2 returns are waiting for approval.');
  await expect(order).not.toContainText('₱0.00 returned');
  await button(page, 'Review return').click();
  await button(page, 'Approve').first().click();
  await sheet(page, 'Approve return').getByRole('button', { name: 'Approve' }).click();
  await expect(page.getByText('Return approved')).toBeVisible();
  // Damaged goods stay off the shelf, and a credit note pays no order by itself.
  expect(await books(page)).toEqual([8, 475]);
  await expect(order).toContainText('₱950.00 due');
  await button(page, 'Reject').click();
  await page.getByLabel('Reason for rejecting').fill('Open');
  const reject = sheet(page, 'Reject return').getByRole('button', { name: 'Reject return' });
  await expect(reject).toBeDisabled();
  await page.getByLabel('Reason for rejecting').fill('Opened bag');
  await reject.click();
  await expect(order).toContainText('Rejected by Maria Santos');
  expect(await books(page)).toEqual([8, 475]);
});

test('an order is voided with a reason and a draft deleted, and their goods can be sold again', async ({ page }) => {
  await startShop(page);
  const draft = await takeOrder(page);
  const sold = await page.evaluate(async () => {
    const [customers, stock] = await Promise.all(['/customers', '/inventory'].map((path) => shopApi!.get(path)));
    const items = [{ product_id: stock?.data.data[0].product.id, quantity: 3, unit_price: 100 }];
    const order = { customer_id: customers?.data.data[0].id, items };
    return (await shopApi!.post('/orders/complete', order)).data.order.id;
  });
  expect(await books(page)).toEqual([7, 300]);
  const rows = button(page, /^Open Aling Nena/);
  await open(page, '/online/orders');
  await restOn(rows.filter({ hasText: 'SO-000002' }));
  await expect(page).toHaveURL(`/online/order/${sold}`);
  await choose(page, 'Void order');
  await page.getByLabel('Reason for voiding this order').fill('Entered twice');
  await sheet(page, 'Void order').getByRole('button', { name: 'Void order' }).dblclick();
  await expect(page.getByText('SO-000002 voided')).toBeVisible();
  await expect(page.getByRole('main', { name: 'SO-000002' })).toContainText('This order was voided — Entered twice.');
  await expect(button(page, 'Print')).toHaveCount(0);
  expect(await books(page)).toEqual([10, 0]);

  await openPage(page, '/online/orders');
  await restOn(rows.filter({ hasText: 'SO-000001' }));
  await sheet(page, 'Delete order').getByRole('button', { name: 'Cancel' }).click();
  await open(page, `/online/order/${draft}`);
  await choose(page, /^Delete( order)?$/);
  await sheet(page, 'Delete order').getByRole('button', { name: 'Delete' }).click();
  await expect(page.getByText('SO-000001 deleted')).toBeVisible();
  await expect(page.getByText('1 order', { exact: true })).toBeVisible();
});

/** With a finger, for almost a second. */
async function restOn(target: Locator): Promise<void> {
  await target.click({ trial: true });
  const { x, y } = (await target.boundingBox())!;
  const browser = await target.page().context().newCDPSession(target.page());
  const touch = (type: 'touchStart' | 'touchEnd', touchPoints: { x: number; y: number }[]) =>
    browser.send('Input.dispatchTouchEvent', { type, touchPoints });
  await touch('touchStart', [{ x: x + 80, y: y + 30 }]);
  await target.page().waitForTimeout(800);
  await touch('touchEnd', []);
  await browser.detach();
}
