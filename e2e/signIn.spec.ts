import { expect, type Page } from '@playwright/test';

import { hireBen, keepRecoveryCode, leaveFor, OWNER, startShop, test, unlock } from './shop';

test('an owner goes by a new name and a new PIN', async ({ page }, { project }) => {
  const phone = project.name === 'phone';
  await startShop(page);
  if (phone) await press(page, 'Manage');
  await press(page, 'Account');
  await press(page, 'My account');
  await page.getByLabel('First name').fill('Marites');
  await press(page, 'Save name');
  await expect(page.getByText('Name updated')).toBeVisible();
  await page.getByLabel('Current PIN').fill(OWNER.pin);
  await page.getByLabel('New PIN', { exact: true }).fill('975-310');
  await page.getByLabel('Confirm new PIN').fill('975310');
  await press(page, 'Change PIN');
  await expect(page.getByText('PIN updated')).toBeVisible();
  await expect(page.getByLabel('Current PIN')).toHaveValue('');
  if (phone) await press(page, 'Manage');
  await press(page, 'Account');
  await press(page, 'Log out');
  await press(page, 'Sign out');

  await expect(page.getByText('Marites Santos')).toBeVisible();
  await page.getByLabel('PIN', { exact: true }).fill(OWNER.pin);
  // As much of a small phone's screen as its keyboard leaves.
  await page.setViewportSize({ width: 360, height: 260 });
  await page.keyboard.press('Enter');
  await expect(page.getByText('Incorrect PIN.')).toBeInViewport({ ratio: 1 });
});

test('an owner who forgets the PIN gets back in', async ({ page }) => {
  const code = await startShop(page);
  await hireBen(page);
  await press(page, 'Account');
  await press(page, 'Log out');
  await press(page, 'Sign out');

  await press(page, 'Forgot owner PIN?');
  await expect(page.getByText(OWNER.name)).toBeVisible();
  await page.getByLabel('Recovery code').pressSequentially(code.toLowerCase().replaceAll('-', ' '));
  await press(page, 'Reset owner sign-in');
  await expect(page.getByText(OWNER.name)).toBeVisible();
  await page.getByLabel('PIN', { exact: true }).fill('8642');
  await page.getByLabel('Confirm pin').fill('8642');
  await press(page, 'Save');
  // The recovery is for the owner, although Ben comes first in the list.
  await expect(page.getByText('Welcome back')).toBeVisible();
  await page.getByLabel('PIN', { exact: true }).fill('8642');
  await press(page, 'Sign in');

  // Nobody had written this code down when the page was reloaded.
  await expect(page.getByText('Write down your recovery code')).toBeVisible();
  await page.reload();
  await press(page, OWNER.name);
  await page.getByLabel('PIN', { exact: true }).fill('8642');
  await press(page, 'Sign in');
  expect(await keepRecoveryCode(page)).not.toBe(code);
  await expect(page.getByText('Corner Store')).toBeVisible();
});

test('after too many wrong PINs a countdown runs, and only then can one try again', async ({ page }) => {
  await page.clock.install();
  await startShop(page);
  await page.reload();
  const pin = page.getByLabel('PIN', { exact: true });
  const signIn = page.getByRole('button', { name: 'Sign in' });
  for (const guess of ['1111', '2222', '3333', '4444', '5555']) {
    await pin.fill(guess);
    await signIn.click();
    await expect(page.getByText('Incorrect PIN.')).toBeVisible();
    await expect(pin).toHaveValue('');
  }
  await pin.fill(OWNER.pin);
  await signIn.click();
  await expect(page.getByText(/Too many attempts, try again in (30|29|28)s\./)).toBeVisible();
  await expect(signIn).toBeDisabled();
  await page.clock.runFor(20_000);
  await expect(page.getByText(/try again in (10|9|8|7)s\./)).toBeVisible();
  await expect(signIn).toBeDisabled();
  // While a device sleeps, its clock goes on, but no timer does.
  await page.clock.setSystemTime(await page.evaluate(() => Date.now() + 10_000));
  await page.clock.runFor(1000);
  await expect(page.getByText('Too many attempts')).toBeHidden();
  await signIn.click();
  await expect(page.getByText('Corner Store')).toBeVisible();
});

test('a cashier is offered less than the owner, also on a page that was left open', async ({ context, page }, {
  project,
}) => {
  const phone = project.name === 'phone';
  await startShop(page);
  await expect(page).toHaveURL('/online/dashboard');
  const ben = await hireBen(page);
  if (phone) await press(page, 'Manage');
  await press(page, 'Administration');
  await press(page, 'Users');
  await expect(page).toHaveURL('/online/users');
  await press(page, phone ? 'Manage' : 'Dashboard');
  await press(page, 'Account');
  await page.close();

  const reopened = await context.newPage();
  await reopened.goto('/');
  await unlock(reopened, ben);
  await expect(reopened).toHaveURL('/online/dashboard');
  await expect(reopened.getByText('Corner Store')).toBeVisible();
  if (phone) await press(reopened, 'Manage');
  await press(reopened, 'Administration');
  await expect(reopened.getByRole('button', { name: 'Payment Methods' })).toBeVisible();
  await expect(reopened.getByRole('button', { name: 'Users' })).toBeHidden();
});

test('a device that was left alone locks itself, and nothing that was open shows again', async ({ page }) => {
  await page.clock.install();
  const code = await startShop(page);
  await press(page, 'Account');
  await leaveFor(page, '04:59');
  await press(page, 'Log out');
  const question = page.getByText('You will need to sign in again to use this device.');
  await expect(question).toBeVisible();
  await leaveFor(page, '05:01');
  await expect(page.getByText('Welcome back')).toBeVisible();
  await unlock(page);
  await expect(page).toHaveURL('/online/dashboard');
  await expect(question).toBeHidden();

  const now = await page.evaluate(() => Date.now());
  await page.clock.setSystemTime(now - 7_200_000);
  await page.clock.fastForward('01:00');
  await expect(page.getByText('Welcome back')).toBeVisible();
  await unlock(page);
  await expect(page).toHaveURL('/online/dashboard');

  await page.clock.fastForward('12:00:00');
  await expect(page.getByText('Welcome back')).toBeVisible();

  await press(page, 'Forgot owner PIN?');
  await page.getByLabel('Recovery code').fill(code);
  await press(page, 'Reset owner sign-in');
  await expect(page.getByText('Set a new sign-in')).toBeVisible();
  await leaveFor(page, '05:01');
  await expect(page.getByText('Welcome back')).toBeVisible();
});

function press(page: Page, name: string): Promise<void> {
  return page.getByRole('button', { name, exact: true }).click();
}
