/*
 * Follows expenses from the form to the places that count them: the dashboard, the expense report
 * and the expected cash of the shift. The first test pays once in cash and once by e-wallet, voids
 * the cash payment, and compares the figures before, between and after through expectFigures. The
 * second saves as a clerk with few rights and without an open shift. The amounts build on one
 * another, so the order of the steps in the first test matters.
 */
import { expect, type Page } from '@playwright/test';

import { button, openPage, startShop, test, unlock } from './shop';

/**
 * A locator is looked up at each use, so this one finds the form again whenever it is reopened.
 */
const form = (page: Page) => page.getByRole('dialog', { name: 'New expense' });

test('a shift pays in cash and by e-wallet, and every page agrees on it', async ({ page }) => {
  test.slow();
  await startShop(page);
  await page.evaluate(async () => {
    await shopApi?.post('/pos/sessions/open', { terminal_id: 'local-terminal', opening_cash: 1000 });
    // The first answer to an expense gets lost.
    const loss = shopApi?.interceptors.response.use((reply) => {
      if (reply.config.url !== '/expenses' || reply.config.method !== 'post') return reply;
      shopApi?.interceptors.response.eject(loss ?? 0);
      throw new Error('No answer came');
    });
  });
  // Opens all three pages before there is an expense, so the later calls check that pages read
  // once follow the changes.
  await expectFigures(page, { profit: '₱0.00', spend: '₱0.00', drawer: '1,000.00' });

  await openPage(page, '/online/expenses');
  await expect(page.getByText('Cash you pay out during a shift appears here.')).toBeVisible();
  await button(page, 'New').click();
  await form(page).getByLabel('Amount').fill('100.1');
  await expect(button(page, 'Save expense')).toBeDisabled();
  await form(page).getByLabel('Tax').fill('0.2');
  await form(page).getByLabel('What for?').fill('Ice');
  await form(page).getByRole('radio', { name: 'Supplies' }).click();
  // Two quick clicks must count as one. The form has to keep what was typed, as the page cannot
  // know that the expense arrived.
  await button(page, 'Save expense').dblclick();
  await expect(page.getByText('Could not record the expense')).toBeVisible();
  await expect(form(page).getByLabel('Amount')).toHaveValue('100.1');
  // Saving again must not record it twice: the list says “1 expense”, with 100.10 + 0.20 tax =
  // 100.30.
  await button(page, 'Save expense').dblclick();
  await expect(page.getByText('100.30 approved.')).toBeVisible();
  await expect(page.getByText('1 expense', { exact: true })).toBeVisible();

  await button(page, 'New').click();
  await form(page).getByLabel('Amount').fill('50');
  await form(page).getByLabel('What for?').fill('Load');
  await form(page).getByRole('radio', { name: 'GCash' }).click();
  // An e-wallet payment takes nothing out of the till, so there is nothing to deduct.
  await expect(page.getByRole('switch', { name: 'Deduct from cash drawer' })).toBeDisabled();
  await button(page, 'Save expense').click();
  await expect(page.getByText('2 expenses', { exact: true })).toBeVisible();
  await button(page, 'Open Ice').click();
  await expect(page.getByRole('dialog', { name: 'Ice' })).toContainText(
    /EXP-000001.*Approved.*₱100.30.*Tax₱0.20.*Supplies.*Cash.*Till/s,
  );
  await page.keyboard.press('Escape');
  // 100.30 + 50.00 = 150.30 is spent, and without sales the profit is the same amount below zero.
  // Only the cash leaves the drawer: 1,000.00 − 100.30 = 899.70.
  await expectFigures(page, { profit: '−₱150.30', spend: '₱150.30', drawer: '899.70' });

  await page.evaluate(async () => {
    const { data } = await shopApi!.get('/expenses', { params: { search: 'Ice' } });
    // This only asks for the void; the approval below settles it.
    await shopApi!.post(`/expenses/${data.data[0].id}/void-request`, { reason: 'Typed twice' });
  });
  await openPage(page, '/online/approvals');
  await button(page, /EXP-000001/).click();
  await button(page, 'Approve').click();
  await expect(page.getByText('Nothing to review')).toBeVisible();
  await openPage(page, '/online/expenses');
  await expect(button(page, 'Open Ice')).toContainText('Voided');
  await button(page, 'Open Ice').click();
  await expect(page.getByRole('dialog', { name: 'Ice' })).toContainText(/Typed twice.*Void approved byMaria Santos/s);
  await page.keyboard.press('Escape');
  // Without the voided 100.30, the 50.00 by e-wallet remains as spend, and the drawer is back at
  // its opening cash.
  await expectFigures(page, { profit: '−₱50.00', spend: '₱50.00', drawer: '1,000.00' });
});

test('a clerk’s expense needs no approval on this device, and one that is gone says so', async ({ page }) => {
  await startShop(page);
  const clerk = { name: 'Ana Cruz', pin: '2222' };
  await page.evaluate(async (person) => {
    // The role can read and create expenses but holds no right to approve, so the approval on
    // saving does not come from the clerk's rights.
    const role = { name: 'Clerk', permission_ids: ['expenses.read', 'expenses.create'] };
    const { data } = await shopApi!.post('/admin/roles', role);
    await shopApi!.post('/users/invite', { ...person, role_id: data.data.id });
  }, clerk);
  // No expense has this id, so the sheet must say so. Loading the page anew also locks the shop,
  // which lets the clerk unlock it.
  await page.goto('/online/expenses?open=gone');
  await unlock(page, clerk);
  await expect(page.getByRole('dialog', { name: 'Expense' })).toContainText('Expense not found.');
  await page.keyboard.press('Escape');
  await button(page, 'New').click();
  await expect(form(page)).toContainText('Approved as soon as you save it.');
  await expect(form(page)).toContainText('No open shift');
  await form(page).getByLabel('Amount').fill('50');
  await form(page).getByLabel('What for?').fill('Ice');
  await button(page, 'Save expense').click();
  await expect(page.getByText('50.00 approved.')).toBeVisible();
  await expect(button(page, 'Open Ice')).toContainText('Approved');
});

/** On pages that were left open: the dashboard, the expense report and the shift. */
async function expectFigures(page: Page, { profit, spend, drawer }: Record<'profit' | 'spend' | 'drawer', string>) {
  await openPage(page, '/online/dashboard');
  // The label and its amount are separate elements, so the check climbs three levels to a box that
  // holds both; it depends on that nesting.
  await expect(page.getByText('Net Profit').locator('../../..')).toContainText(profit);
  await openPage(page, '/online/reports');
  await page.getByRole('tab', { name: 'Expenses', exact: true }).click();
  // The label and the amount follow each other without a space in the page's text, hence “TOTAL
  // SPEND₱150.30”.
  await expect(page.getByRole('main', { name: 'Reports' })).toContainText(`TOTAL SPEND${spend}`);
  await openPage(page, '/online/sessions');
  // The test that calls this opens a single shift, so the first one is the right one.
  await button(page, /^Open /)
    .first()
    .click();
  await expect(page.getByRole('dialog', { name: 'Session' })).toContainText(`Expected cash${drawer}`);
  await page.keyboard.press('Escape');
  // Waits until the sheet is gone, so that the caller's next step meets the bare page.
  await expect(page.getByRole('dialog')).toHaveCount(0);
}
