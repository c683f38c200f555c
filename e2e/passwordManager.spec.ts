import { expect, type BrowserContext } from '@playwright/test';

import { ACCOUNT, startOnline } from './online';
import { button, openPage, OWNER, startShop, test as base, withProfile } from './shop';

/** Automated browsers have no password manager, unless they hide what they are. */
const test = base.extend({
  context: ({ launchOptions, baseURL, viewport, hasTouch }, use) =>
    withProfile({ ...launchOptions, baseURL, viewport, hasTouch, ignoreDefaultArgs: ['--enable-automation'] }, use),
});

const BEN = { name: 'Ben Cruz', password: 'durian-2026' };

declare const chrome: { passwordsPrivate: { addPassword: (login: object) => Promise<void> } };

/** As if the person had agreed to save it. */
async function savePassword(browser: BrowserContext, url: string | undefined, username: string, password: string) {
  const manager = await browser.newPage();
  await manager.goto('chrome://password-manager/passwords');
  await manager.evaluate((login) => chrome.passwordsPrivate.addPassword(login), {
    url,
    username,
    password,
    note: '',
    useAccountStore: false,
  });
  await manager.close();
}

/** Reads what the password manager has done so far. Its words depend on the browser's version. */
async function watchManager(browser: BrowserContext) {
  const log = await browser.newPage();
  await log.goto('chrome://password-manager-internals');
  const says = async (words: RegExp) => words.test(await log.locator('body').innerText());
  return {
    hasOffered: () => says(/PENDING_PASSWORD|Show password prompt/),
    hasLogin: () => says(/OnFillPasswordForm/),
  };
}

test('a browser neither saves the PINs and passwords of a shared device nor fills them in', async ({
  baseURL,
  context,
  page,
}) => {
  await savePassword(context, baseURL, '', OWNER.pin);
  const { hasOffered } = await watchManager(context);
  await startShop(page);
  for (const { name, password } of [{ name: OWNER.name, password: OWNER.pin }, BEN]) {
    await page.reload();
    // Browsers hand over what they fill in with the first tap.
    await page.getByText(name).click();
    await page.waitForTimeout(1000);
    await expect(page.getByRole('textbox')).toHaveValue('');
    await page.getByRole('textbox').pressSequentially(password);
    await button(page, 'Sign in').click();
    await expect(page.getByText('Quick Actions')).toBeVisible();
    if (name === BEN.name) continue;
    await openPage(page, '/online/users');
    await button(page, 'Add user').click();
    await page.getByLabel('User name').fill(BEN.name);
    await page.getByLabel('Password', { exact: true }).fill(BEN.password);
    await page.getByLabel('Confirm password').fill(BEN.password);
    await page.getByRole('radio', { name: 'Cashier' }).click();
    await button(page, 'Create user').click();
    await expect(page.getByText('Showing 2 of 2')).toBeVisible();
    await openPage(page, '/online/dashboard');
  }
  await page.waitForTimeout(1000);
  expect(await hasOffered()).toBe(false);
});

test('a browser offers to save the password of an account, and fills it in', async ({ baseURL, context, page }) => {
  const { hasOffered, hasLogin } = await watchManager(context);
  await startOnline(page);
  await expect.poll(hasOffered).toBe(true);
  expect(await hasLogin()).toBe(false);
  await savePassword(context, baseURL, ACCOUNT.email, ACCOUNT.password);
  await button(page, 'Account').click();
  await button(page, 'Log out').click();
  await button(page, 'Sign out').click();
  await page.getByLabel('Workspace').click();
  // Some versions fill it in at once. Others have it ready, and wait until the person picks it.
  const password = page.getByLabel('Password', { exact: true });
  await expect.poll(async () => (await password.inputValue()) === ACCOUNT.password || hasLogin()).toBe(true);
});
