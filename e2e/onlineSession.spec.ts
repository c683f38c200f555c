import { expect, type Page } from '@playwright/test';

import { ACCOUNT, CASHIER, newWorkspace, signIn, signInElsewhere, startOnline } from './online';
import { countPrintedFrames } from './printer';
import { test } from './shop';

/** Another device takes over the account while somebody is typing here. */
async function loseSession(page: Page, workspace: string): Promise<void> {
  await page.goto('/online/supplier-form');
  await page.getByLabel('Supplier name').fill('Mercury');
  await signInElsewhere(workspace);
  await page.evaluate(() => globalThis.shopApi?.get('/auth/me').catch(() => {}));
  await expect(page.getByText('You were signed out')).toBeVisible();
}

test('a session ends while somebody is typing, and the same person carries on where they were', async ({ page }) => {
  const workspace = await startOnline(page);
  await loseSession(page, workspace);
  await page.keyboard.press('Escape');
  const password = page.getByLabel('Password', { exact: true });
  await expect(page.getByText(`Maria Santos · ${ACCOUNT.email}`)).toBeVisible();
  await password.fill('wrong');
  await password.press('Enter');
  await expect(page.getByText('These credentials do not match our records.')).toBeVisible();
  await password.fill(ACCOUNT.password);
  await page.getByRole('button', { name: 'Sign in and continue' }).click();
  await expect(page.getByText('Signed in elsewhere — continue anyway?')).toBeVisible();
  await page.getByRole('button', { name: 'End other sessions and continue' }).click();

  await expect(page.getByText('You were signed out')).toBeHidden();
  await expect(page.getByLabel('Supplier name')).toHaveValue('Mercury');
  await page.getByRole('button', { name: 'Create Supplier' }).click();
  await expect(page.getByText('Mercury').first()).toBeVisible();
  await expect(page).not.toHaveURL(/supplier-form/);
});

test('another person sees nothing of an ended session, and its owner carries on there', async ({ page }) => {
  const workspace = await startOnline(page);
  await loseSession(page, workspace);
  const giveUp = async () => {
    await page.getByRole('button', { name: 'Log in with another account' }).click();
    await expect(page.getByText(workspace)).toBeVisible();
  };
  await giveUp();
  await page.getByLabel('Email').fill(ACCOUNT.email);
  await page.getByLabel('Password', { exact: true }).fill(ACCOUNT.password);
  await page.keyboard.press('Enter');
  await page.getByRole('button', { name: 'End other sessions and continue' }).click();
  await expect(page.getByLabel('Supplier name')).toHaveValue('Mercury');

  await signInElsewhere(workspace);
  await page.evaluate(() => globalThis.shopApi?.get('/auth/me').catch(() => {}));
  await giveUp();
  await signIn(page, CASHIER);
  await expect(page).toHaveURL(/online\/dashboard/);
  await expect(page.getByText('Discard unsaved changes?')).toBeHidden();
  await expect(page.getByText('Mercury')).toHaveCount(0);
});

test('an answer that arrives after somebody else has signed in changes nothing for them', async ({ page }) => {
  const workspace = await startOnline(page);
  await page.goto('/online/settings/company');
  await page.getByLabel('Company name').fill('Shop of the first');
  const answer = new Promise<() => Promise<void>>((resolve) => {
    void page.route('**/v1/settings/tenant', async (route) => {
      const response = await route.fetch();
      const send = () => route.fulfill({ response });
      if (route.request().method() === 'PUT') resolve(send);
      else await send();
    });
  });
  await page.getByRole('button', { name: 'Save changes' }).click();
  const sendAnswer = await answer;
  await signInElsewhere(workspace);
  await page.evaluate(() => globalThis.shopApi?.get('/auth/me').catch(() => {}));
  await page.getByRole('button', { name: 'Log in with another account' }).click();
  await page.getByRole('button', { name: 'Change workspace' }).click();
  await page.getByLabel('Workspace').fill(newWorkspace());
  await signIn(page);
  await expect(page.getByText('Revenue').first()).toBeVisible();
  await sendAnswer();
  await page.waitForTimeout(500);
  await expect(page.getByText('Shop of the first')).toHaveCount(0);
  await expect(page.getByRole('button', { name: 'Hide notice' })).toBeHidden();
});

test('another account that signs in where a session has ended starts on its own first page', async ({ page }) => {
  const workspace = await startOnline(page);
  await loseSession(page, workspace);
  // As with a Google account, which could be anyone's.
  await page.route('**/v1/auth/login', (route) => route.continue({ postData: JSON.stringify(CASHIER) }));
  await page.getByLabel('Password', { exact: true }).fill(CASHIER.password);
  await page.getByRole('button', { name: 'Sign in and continue' }).click();
  await expect(page.getByText(/^Good \w+, Ben$/)).toBeVisible();
  await expect(page).toHaveURL(/online\/dashboard/);
  await expect(page.getByText('Mercury')).toHaveCount(0);
});

test('a sold cart is empty, even if another person had signed in by then', async ({ page }) => {
  const workspace = await startOnline(page);
  const handOver = async (from: typeof ACCOUNT, to: typeof ACCOUNT) => {
    await signInElsewhere(workspace, from);
    await page.evaluate(() => globalThis.shopApi?.get('/auth/me').catch(() => {}));
    await page.getByRole('button', { name: 'Log in with another account' }).click();
    await page.getByLabel('Email').fill(to.email);
    await page.getByLabel('Password', { exact: true }).fill(to.password);
    await page.keyboard.press('Enter');
  };
  await page.evaluate(() => shopApi?.post('/products', { name: 'Haircut', type: 'service', selling_price: 100 }));
  await page.goto('/online');
  await page.getByLabel('Opening cash').fill('500');
  await page.getByRole('button', { name: 'Open shift' }).click();
  await page.getByPlaceholder('Search or scan barcode').fill('hair');
  await page.getByRole('button', { name: /^Haircut/ }).click();
  await page.getByRole('button', { name: /^Charge/ }).click();
  const answer = new Promise<() => Promise<void>>((resolve) => {
    void page.route('**/v1/pos/transactions', async (route) => {
      const response = await route.fetch();
      resolve(() => route.fulfill({ response }));
    });
  });
  await page.getByRole('button', { name: /^Complete sale/ }).click();
  const sendAnswer = await answer;
  await handOver(ACCOUNT, CASHIER);
  await expect(page.getByText(/^Good \w+, Ben$/)).toBeVisible();
  await sendAnswer();

  await handOver(CASHIER, ACCOUNT);
  await page.getByRole('button', { name: 'End other sessions and continue' }).click();
  await expect(page.getByText(/^Good \w+, Maria$/)).toBeVisible();
  await page.evaluate(() => globalThis.shopPages?.['/online']?.());
  await expect(page.getByText('Search to add an item')).toBeVisible();
  await expect(page.getByText('100.00')).toHaveCount(0);
});

test('a till prints the name that another device gave the shop, and waits no longer for its logo', async ({ page }) => {
  await countPrintedFrames(page);
  await startOnline(page);
  await page.route('**/storage/logo.png', () => {});
  await page.route('**/v1/settings/tenant', async (route) => {
    const reply = await route.fetch();
    const { data } = (await reply.json()) as { data: object };
    const changed = { ...data, name: 'Botika Ana', logo_url: 'http://shop.test/storage/logo.png' };
    await route.fulfill({ response: reply, json: { data: changed } });
  });
  const profile = page.waitForResponse('**/v1/settings/tenant');
  await page.goto('/online/reports');
  await profile;
  await page.getByRole('button', { name: 'Print report' }).click();
  await expect.poll(() => page.evaluate(() => globalThis.printedFrames)).toBe(1);
  const paper = page.frameLocator('iframe[title="Printed document"]');
  await expect(paper.getByText('Botika Ana')).toBeAttached();
  await expect(paper.locator('img')).toHaveCount(0);
});
