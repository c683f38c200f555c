import { expect } from '@playwright/test';

import { ACCOUNT, newWorkspace, signIn, signInElsewhere, startOnline } from './online';
import { test, untilStored } from './shop';

test('a device signs in to its workspace, though the account is in use on another one', async ({ page }) => {
  const workspace = newWorkspace();
  await signInElsewhere(workspace);
  await page.goto('/');
  await page.getByRole('button', { name: 'Sign in to Quorvel' }).click();
  await page.getByRole('button', { name: 'Back' }).click();
  await page.getByRole('button', { name: 'Sign in to Quorvel' }).click();
  const button = page.getByRole('button', { name: 'Sign in', exact: true });
  await expect(button).toBeDisabled();

  const password = page.getByLabel('Password', { exact: true });
  await page.getByLabel('Workspace').fill(` ${workspace.toUpperCase()} `);
  await page.getByLabel('Email').fill(ACCOUNT.email);
  await password.fill('wrong');
  await password.press('Enter');
  await expect(page.getByText('These credentials do not match our records.')).toBeVisible();
  await expect(password).toHaveValue('wrong');
  await page.getByRole('button', { name: 'Hide notice' }).click();

  await page.route('**/v1/auth/login', (route) => route.abort());
  await password.fill(ACCOUNT.password);
  await button.click();
  await expect(page.getByText(/^Can't reach the server at .*\. Check the connection and try again\.$/)).toBeVisible();
  await expect(page.getByLabel('Email')).toHaveValue(ACCOUNT.email);
  await page.unroute('**/v1/auth/login');
  await page.getByRole('button', { name: 'Show password' }).click();
  await expect(password).not.toHaveAttribute('type', 'password');
  await expect(password).toHaveValue(ACCOUNT.password);

  // As much of a small phone's screen as its keyboard leaves.
  const size = page.viewportSize() ?? { width: 412, height: 915 };
  await page.setViewportSize({ width: 360, height: 300 });
  await password.press('Enter');
  await expect(page.getByText('Signed in elsewhere')).toBeInViewport({ ratio: 1 });
  await expect(page.getByText('Sign in failed')).toBeHidden();
  await page.setViewportSize(size);
  await page.getByRole('button', { name: 'End other sessions and continue' }).click();
  await expect(page.getByText('Revenue').first()).toBeVisible();
  await expect(page).toHaveURL(/online\/dashboard/);
  // What was last on screen is saved within a second, and shows before the server answers.
  await page.waitForTimeout(1500);
  await untilStored(page);
  await page.route('**/v1/dashboard**', () => {});
  await page.reload();
  await expect(page.getByText('Revenue').first()).toBeVisible();
});

test('an account gets a new name, a new password and a new address', async ({ page }) => {
  const workspace = await startOnline(page);
  const enterCode = async (purpose: string) => {
    const button = page.getByRole('button', { name: 'Send code' });
    await button.nth(purpose === 'email' ? 0 : 1).click();
    await expect(page.getByText(`Sent to ${ACCOUNT.email}`, { exact: true })).toBeVisible();
    const code = await page.evaluate(
      async (params) => {
        const reply = await globalThis.shopApi?.get<{ code: string }>('/auth/profile/otp', { params });
        return reply?.data.code ?? '';
      },
      { purpose },
    );
    await page.getByLabel('Verification code').fill(code);
  };
  await page.goto('/online/account');
  await page.getByLabel('First name').fill('Marites');
  await page.getByRole('button', { name: 'Save name' }).click();
  await expect(page.getByText('Name updated')).toBeVisible();
  await page.getByLabel('Current password').fill(ACCOUNT.password);
  await page.getByLabel('New password', { exact: true }).fill('durian-2026');
  await page.getByLabel('Confirm new password').fill('durian-2026');
  await enterCode('password');
  await page.getByRole('button', { name: 'Change password' }).click();
  await expect(page.getByText('Password updated')).toBeVisible();
  await page.reload();
  await expect(page.getByLabel('First name')).toHaveValue('Marites');

  await page.getByLabel('New email').fill('marites@example.com');
  await enterCode('email');
  await page.getByRole('button', { name: 'Change email' }).click();
  await expect(page.getByText('Email updated. Sign in again.')).toBeVisible();
  await expect(page.getByText(workspace)).toBeVisible();
  await signIn(page, { email: 'marites@example.com', password: 'durian-2026' });
  await expect(page.getByText('Revenue').first()).toBeVisible();
});

test('a device goes back to choosing its mode', async ({ page }) => {
  await startOnline(page);
  await page.goto('/online/settings/appearance');
  await page.getByRole('button', { name: 'Switch device mode' }).click();
  await expect(page.getByText(/Unsent offline sales stay on this device/)).toBeVisible();
  await page.getByRole('button', { name: 'Switch device', exact: true }).click();
  await page.getByRole('button', { name: 'Sign in to Quorvel' }).click();
  await expect(page.getByLabel('Workspace')).toHaveValue('');
});
