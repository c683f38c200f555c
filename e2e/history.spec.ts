import { expect, type Page } from '@playwright/test';

import { holdBack, OWNER, startShop, test, unlock } from './shop';

const CASHIER = { name: 'Ana Cruz', pin: '2222', role_id: 'role_cashier' };
const MANAGER = { name: 'Rico Reyes', pin: '3333', role_id: 'role_manager' };

test('a cashier finds a wrong sale, and needs a manager to void it', async ({ page }) => {
  await startShop(page);
  const [, , third] = await sellThrice(page);
  await page.goto('/online/history');
  await unlock(page, CASHIER);
  const button = (name: string) => page.getByRole('button', { name, exact: true });

  await expect(page.getByText('3 transactions')).toBeVisible();
  await page.getByPlaceholder('Search transaction no.').fill('-000002 ');
  await expect(page.getByText('1 transaction', { exact: true })).toBeVisible();
  await button('Open SI-000002').click();
  const drawer = page.getByRole('dialog', { name: 'Transaction Details' });
  await expect(drawer).toContainText('2 pc × 10.00');
  await button('Reprint receipt').click();
  await expect(page.getByText('No printer configured — set one up in Printer settings.')).toBeVisible();

  await button('Request Void').click();
  await page.getByLabel('Reason').fill(' oops ');
  await expect(page.getByText('At least 5 characters (4/5)')).toBeVisible();
  await expect(button('Continue')).toBeDisabled();
  await page.getByLabel('Reason').fill('Wrong item');
  await button('Continue').click();
  const pin = page.getByLabel('Manager PIN');
  await pin.fill('123');
  await expect(button('Void now')).toBeDisabled();
  await pin.fill(CASHIER.pin);
  await button('Void now').click();
  await expect(page.getByText('Authorization failed')).toBeVisible();
  await expect(pin).toHaveValue('');
  // Neither leaving the sale nor coming back gives the cashier a way around the manager.
  // A tap beside the dialog closes it.
  await page.mouse.click(6, 300);
  await expect(pin).toHaveCount(0);
  await expect(page.getByText('A manager can approve or reject it under Approvals.')).toBeVisible();
  await button('Open SI-000002').click();
  await button('Authorize void').click();
  await pin.fill(OWNER.pin);
  // Whoever left now would not know whether the sale still counts.
  const answer = await holdBack(page, '/void-authorize-pin');
  await pin.press('Enter');
  for (const name of ['Cancel', 'Leave pending for remote approval']) await expect(button(name)).toBeDisabled();
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog', { name: 'Void SI-000002' })).toBeVisible();
  await answer();
  await expect(page.getByText('Voided SI-000002')).toBeVisible();
  await expect(page.getByRole('dialog', { name: 'Void SI-000002' })).toHaveCount(0);

  await button('Open SI-000002').click();
  await expect(drawer).toContainText('Void approved byMaria Santos');
  await expect(drawer).toContainText('Void reason: Wrong item');
  await expect(drawer.getByRole('button', { name: /void/i })).toHaveCount(0);

  // Somebody else has asked for the same while the reason was typed.
  await page.goto(`/online/history?open=${third}`);
  await unlock(page, CASHIER);
  await button('Request Void').click();
  await page.getByLabel('Reason').fill('Wrong item');
  await page.evaluate((id) => shopApi!.post(`/pos/transactions/${id}/void-request`, { void_reason: 'Twice' }), third);
  await button('Continue').click();
  await expect(pin).toBeVisible();
  await button('Cancel').click();
  await expect(page.getByText('The void request stays')).toBeVisible();
});

test('a manager asks for a void, which another one has to approve', async ({ page, viewport }) => {
  await startShop(page);
  const phone = (viewport?.width ?? 0) < 768;
  const [first] = await sellThrice(page);
  await page.goto(`/online/history?open=${first}`);
  await unlock(page, MANAGER);
  const button = (name: string) => page.getByRole('button', { name, exact: true });

  await button('Request Void').click();
  await page.getByLabel('Reason').fill('Customer changed her mind');
  await button('Continue').click();
  await page.getByLabel('Manager PIN').fill(MANAGER.pin);
  await button('Void now').click();
  await expect(page.getByText('A different manager must authorize')).toBeVisible();
  await button('Leave pending for remote approval').click();
  await expect(page.getByText('A manager can approve it under Approvals.')).toBeVisible();

  // The cashier sees the request, too, but can't decide it.
  await page.goto('/online/approvals');
  await unlock(page, CASHIER);
  await button('Open SI-000001').click();
  await expect(button('Approve with PIN')).toBeDisabled();
  await page.getByLabel('Approver PIN').fill(CASHIER.pin);
  await button('Approve with PIN').click();
  await expect(page.getByText('Review failed')).toBeVisible();
  await expect(page.getByLabel('Approver PIN')).toHaveValue('');

  await page.goto('/online/products');
  await unlock(page, MANAGER);
  await expect(button('Open Soap')).toContainText('4 low');
  if (phone) await button('Manage').click();
  await button('Approvals').click();
  await page.getByRole('tab', { name: 'Expense void' }).click();
  await expect(page.getByText('Nothing to review')).toBeVisible();
  await page.getByRole('tab', { name: 'POS void' }).click();
  await button('Open SI-000001').click();
  await page.getByLabel('Note').fill('  ');
  await button('Reject').click();
  await expect(page.getByText('Add a reason to reject')).toBeVisible();
  await button('Approve').click();
  await expect(page.getByText('Another manager must review this')).toBeVisible();
  await expect(button('Reject')).toBeEnabled();
  await page.getByLabel('Approver PIN').fill(OWNER.pin);
  await button('Approve with PIN').click();
  await expect(page.getByText('Approved SI-000001')).toBeVisible();
  await expect(page.getByText('Nothing to review')).toBeVisible();
  if (phone) await button('Inventory').click();
  await button('Products').click();
  await button('Products').last().click();
  await expect(button('Open Soap')).toContainText('5 low');
});

test('part of a discounted sale comes back once, for the amount that the button showed', async ({ page }) => {
  await startShop(page);
  const [, , discounted] = await sellThrice(page);
  await page.goto(`/online/history?open=${discounted}`);
  await unlock(page);
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  const sheet = page.getByRole('dialog', { name: 'Return items' });

  await button('Process return').click();
  await button('More Soap').click();
  const answer = await holdBack(page, '/returns');
  await button('Refund ₱6.67').dblclick();
  // Someone who closed it now might refund the same again.
  await page.keyboard.press('Escape');
  await button('Close').click();
  await expect(sheet).toBeVisible();
  await answer();
  await expect(page.getByText('Refund ₱6.67 from the drawer.')).toBeVisible();
  await expect(sheet).toHaveCount(0);
  await button('Open SI-000003').click();
  const drawer = page.getByRole('dialog', { name: 'Transaction Details' });
  await expect(drawer).toContainText(/Return history1 return · ₱6.67 returned.*RET-000001.*Soap×1/s);
  await expect(drawer.getByRole('button', { name: /void/i })).toHaveCount(0);
});

/** Makes three sales of today, with one, two and three pieces, the last for 10.00 less, and gives their ids. */
function sellThrice(page: Page) {
  return page.evaluate(
    async (staff) => {
      const api = shopApi;
      const post = async (path: string, body: object) => (await api?.post<{ id: string }>(path, body))?.data.id ?? '';
      for (const person of staff) await post('/users/invite', person);
      const soap = await post('/products', { name: 'Soap', selling_price: 10, unit: 'pc' });
      await post('/inventory/adjustments', { product_id: soap, quantity: 10, reason: 'count_correction' });
      const shift = await post('/pos/sessions/open', { terminal_id: 'local-terminal', opening_cash: 0 });
      const sales: string[] = [];
      for (const quantity of [1, 2, 3]) {
        const items = [{ product_id: soap, quantity, unit_price: 10, discount_amount: quantity === 3 ? 10 : 0 }];
        const payments = [{ payment_method_id: 'pm_cash', amount: 50 }];
        sales.push(await post('/pos/transactions', { session_id: shift, items, payments }));
      }
      return sales;
    },
    [CASHIER, MANAGER],
  );
}
