import { expect, type Page } from '@playwright/test';

import { loseAnswer } from './faults';
import { CASHIER, newWorkspace, signIn, startOnline } from './online';
import { button, test, withProfile } from './shop';

const field = (page: Page, name: string) => page.getByLabel(name, { exact: true });

test('a branch sells at its own price, and another one doesn’t', async ({ page, launchOptions, viewport, baseURL }) => {
  const workspace = newWorkspace();
  await startOnline(page, workspace);
  // More than one reply contains it; the last one by name counts.
  await page.evaluate(async () => {
    const service = { type: 'service', selling_price: 40 };
    for (let number = 100; number < 200; number += 1) {
      await shopApi?.post('/products', { ...service, name: `Haircut ${number}` });
    }
    await shopApi?.post('/products', { ...service, name: 'Threading' });
  });

  await page.goto('/online/branches');
  await button(page, 'Add branch').click();
  await field(page, 'Name').fill('Davao Branch');
  await field(page, 'Code').fill('dvo');
  await field(page, 'Email').fill('davao@example');
  await expect(button(page, 'Save')).toBeDisabled();
  await field(page, 'Email').fill('davao@shop.example');
  await button(page, 'Save').dblclick();
  await expect(button(page, 'Open DVO · Davao Branch')).toContainText('0 users');

  await page.goto('/online/users');
  await button(page, 'Open Maria Santos').click();
  await button(page, 'Edit').click();
  await page.getByRole('checkbox', { name: workspace }).click();
  await page.getByRole('checkbox', { name: 'Davao Branch' }).click();
  await button(page, 'Save changes').click();
  await expect(button(page, 'Open Maria Santos')).toContainText('Davao Branch');

  await page.goto('/online/dashboard');
  await button(page, 'Account').click();
  await button(page, 'Log out').click();
  await button(page, 'Sign out').click();
  await signIn(page);

  await page.goto('/online/products/branch-catalog');
  await button(page, 'Add').click();
  const sheet = page.getByRole('dialog');
  await sheet.getByPlaceholder('Search').fill('thread');
  await sheet.getByText('Threading', { exact: true }).click();
  await button(page, 'Add (1)').click();
  await expect(page.getByText('1 product added to branch')).toBeVisible();
  await button(page, 'Open Threading').click();
  await field(page, 'Branch price').fill('45.50');
  await button(page, 'Save').click();
  await expect(button(page, 'Open Threading')).toContainText('Branch ₱45.50 · default ₱40.00');

  await sellThreading(page, '45.50');
  await withProfile({ ...launchOptions, baseURL, viewport }, async (browser) => {
    const other = await browser.newPage();
    await startOnline(other, workspace, CASHIER);
    await sellThreading(other, '40.00');
  });
});

async function sellThreading(page: Page, price: string): Promise<void> {
  await page.goto('/online');
  await page.getByLabel('Opening cash').fill('500');
  await button(page, 'Open shift').click();
  await page.getByPlaceholder('Search or scan barcode').fill('thread');
  await button(page, /^Threading/).click();
  await button(page, /^Charge/).click();
  await button(page, `Complete sale · ${price}`).click();
  await expect(page.getByText('Sale complete')).toBeVisible();
  // The server has one till, and the next cashier must be able to open it.
  await page.evaluate(async () => {
    const { data: shifts } = (await shopApi?.get<{ data: { id: string }[] }>('/pos/sessions')) ?? {};
    await shopApi?.patch(`/pos/sessions/${shifts?.data[0]?.id}/close`, { closing_cash: 500 });
  });
}

test('someone is invited to one branch, invited again, and then cancelled', async ({ page }) => {
  await startOnline(page);
  await page.evaluate(() => shopApi?.post('/admin/branches', { name: 'Davao Branch', is_active: true }));
  await page.goto('/online/users');
  await button(page, 'Invite user').click();
  await field(page, 'Full name').fill('Ana Reyes');
  await field(page, 'Email address').fill('ana@shop');
  await expect(page.getByText('Enter a valid email address.')).toBeVisible();
  await field(page, 'Email address').fill('ana@shop.example');
  await page.getByRole('radio', { name: 'Cashier' }).click();
  await expect(page.getByText('At least one branch is required.')).toBeVisible();
  await page.getByRole('checkbox', { name: 'Davao Branch' }).click();
  await button(page, 'Send invitation').dblclick();
  await expect(page.getByText('Invitation sent')).toHaveCount(1);

  const ana = button(page, 'Open Ana Reyes');
  await page.getByRole('tab', { name: /^Invitations/ }).click();
  await expect(ana).toContainText('Pending');
  await ana.click();
  await button(page, 'Resend').click();
  await expect(page.getByText('Invitation resent')).toBeVisible();
  await ana.click();
  await button(page, 'Cancel invite').click();
  // A cancelled invitation leaves the list even when the answer gets lost.
  await page.route(/invitations\/[\w-]+$/, loseAnswer, { times: 1 });
  await button(page, 'Cancel invitation').click();
  await expect(page.getByText('No pending invitations')).toBeVisible();
});

test('a cashier hears what has changed: a price while the connection was away, and goods that are gone', async ({
  page,
  context,
}) => {
  await startOnline(page);
  const threading = await page.evaluate(async () => {
    const product = { type: 'service', name: 'Threading', selling_price: 40 };
    const { data } = (await shopApi?.post<{ id: string }>('/products', product)) ?? {};
    return data?.id;
  });
  await page.goto('/online');
  await page.getByLabel('Opening cash').fill('500');
  await button(page, 'Open shift').click();
  await page.getByPlaceholder('Search or scan barcode').fill('thread');
  await button(page, /^Threading/).click();
  await page.evaluate((id) => shopApi?.put(`/products/${id}`, { name: 'Threading', selling_price: 60 }), threading);
  await context.setOffline(true);
  await expect(page.getByText('Offline', { exact: true })).toBeVisible();
  await button(page, /^Charge/).click();
  await expect(button(page, 'Queue offline sale · 40.00')).toBeVisible();
  await context.setOffline(false);
  await expect(button(page, 'Complete sale · 60.00')).toBeVisible();
  await expect(page.getByText('Prices changed')).toBeVisible();
  await page.keyboard.press('Escape');
  await page.evaluate((id) => shopApi?.delete(`/products/${id}`), threading);
  await button(page, /^Charge/).click();
  await expect(page.getByText('Unknown product Threading.')).toBeVisible();
});
