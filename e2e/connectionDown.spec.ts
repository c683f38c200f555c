import { expect, type Page } from '@playwright/test';

import { ACCOUNT, CASHIER, newWorkspace, startOnline } from './online';
import { countPrintedFrames } from './printer';
import { openPage, test } from './shop';

const BANNER = 'Offline — showing the last saved data. Changes need a connection.';
/** The notice covers the last rows. */
const SEEN = 15;
const RECORD = /^Open /;
/** Each of them leaves a page unopened until the connection has dropped. */
const PEOPLE = [
  { who: 'an owner', account: ACCOUNT, unseen: '/online/distribution' },
  { who: 'a cashier', account: CASHIER, unseen: '/online/sessions' },
];
/** It sells without a connection, and has words of its own for that. */
const REGISTER = '/online';

for (const { who, account, unseen } of PEOPLE) {
  test(`without a connection every page of ${who} shows what it last loaded and changes nothing, and afterwards all of them work again`, async ({
    page,
    context,
  }) => {
    test.slow();
    // While a browser prints, it drops what scripts from outside the page have asked React to draw.
    await countPrintedFrames(page);
    await startOnline(page, newWorkspace('sample'), account);
    const paths = (await page.evaluate(() => Object.keys(globalThis.shopPages ?? {}))).filter(
      (path) => path !== REGISTER,
    );
    const loaded = new Map<string, string[]>();
    for (const path of paths) {
      if (path === unseen) continue;
      await open(page, path);
      loaded.set(path, await linesOf(page));
      await openRecord(page);
    }

    const writes: string[] = [];
    page.on('request', (request) => {
      if (!['GET', 'OPTIONS'].includes(request.method())) writes.push(`${request.method()} ${request.url()}`);
    });
    await context.setOffline(true);
    for (const path of paths) {
      await open(page, path);
      await expect(page.getByText(BANNER), path).toBeVisible();
      const lines = await linesOf(page);
      const before = loaded.get(path);
      if (before)
        expect
          .soft(
            before.slice(0, SEEN).filter((line) => !lines.includes(line)),
            `what ${path} has lost`,
          )
          .toEqual([]);
      else await expect(page.getByRole('main').getByText('Not loaded yet')).toBeVisible();
      if (await openRecord(page)) {
        await pressAll(page, 'dialog');
        await pressAll(page, 'main');
        await open(page, path);
      }
      await pressAll(page, 'main');
    }
    expect(writes).toEqual([]);

    await open(page, unseen);
    await expect(page.getByText('Tap to retry')).toBeVisible();
    await context.setOffline(false);
    await expect(page.getByText(/^\d+ (records?|sessions?)$/)).toBeVisible();
    for (const path of paths) {
      await open(page, path);
      await expect(page.getByText(BANNER), path).toBeHidden();
      await expect(page.getByText('Tap to retry'), path).toBeHidden();
      const add = page.getByRole('main').getByRole('button', { name: /^(Add|New)\b/ });
      for (const button of await add.all()) await expect(button, path).toBeEnabled();
    }
  });
}

test('what is typed when the connection drops stays, and is saved once it is back', async ({ page, context }) => {
  await startOnline(page);
  await open(page, '/online/suppliers');
  await page.getByRole('button', { name: 'Add supplier' }).click();
  await page.getByLabel('Supplier name').fill('Mercury');
  await context.setOffline(true);
  await expect(page.getByText('Reconnect to save.')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Create Supplier' })).toBeDisabled();
  await context.setOffline(false);
  await page.getByRole('button', { name: 'Create Supplier' }).click();
  await expect(page.getByText('1 supplier', { exact: true })).toBeVisible();
});

test('without a connection, the changes to a role can be looked at and dropped', async ({ page, context }, {
  project,
}) => {
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
  await startOnline(page);
  await openPage(page, '/online/roles');
  await press('Open Cashier');
  await press('Edit permissions');
  await page.getByRole('radio', { name: /^Full access/ }).click();
  await context.setOffline(true);
  await expect(page.getByText('Reconnect to save.')).toBeVisible();
  if (project.name === 'phone') {
    await press('Review');
    await expect(page.getByRole('dialog', { name: 'Review changes' })).toContainText('Customers');
    await page.keyboard.press('Escape');
  }
  await press('Discard');
  await expect(page.getByText('No unsaved changes.')).toBeVisible();
});

async function open(page: Page, path: string): Promise<void> {
  await openPage(page, path);
  // What was typed by these presses is in the way.
  const discard = page.getByRole('button', { name: 'Discard and leave' });
  await expect(async () => {
    if (await discard.isVisible()) await discard.click();
    expect(new URL(page.url()).pathname).toBe(path);
  }).toPass({ intervals: [100] });
  await settle(page, path);
}

async function openRecord(page: Page): Promise<boolean> {
  const record = page.getByRole('main').getByRole('button', { name: RECORD }).first();
  if (!(await record.isVisible())) return false;
  await record.click();
  await settle(page, 'a record');
  return true;
}

async function settle(page: Page, where: string): Promise<void> {
  let before = '';
  const isCalm = async () => {
    const now = await page.locator('body').innerText();
    const calm = now === before && (await page.locator('[aria-busy=true]').count()) === 0;
    before = now;
    return calm;
  };
  await expect.poll(isCalm, { message: `${where} has loaded`, intervals: [150] }).toBe(true);
}

/** What a page shows, without the notices about the connection. */
async function linesOf(page: Page): Promise<string[]> {
  const text = await page.getByRole('main').innerText();
  return text.split('\n').filter((line) => line.trim() !== '' && line !== 'Online');
}

/** Presses everything on the page that can be pressed, and answers whatever those presses ask. */
async function pressAll(page: Page, role: 'main' | 'dialog'): Promise<void> {
  await page.evaluate(async (wanted) => {
    const spared = /^(Account|Back|Close|Dismiss|Notifications|Open |Sign out)/;
    const pressable = (within: string) =>
      [...document.querySelectorAll<HTMLElement>(`[role=${within}] [role=button]:not([aria-disabled=true])`)].filter(
        (button) => button.checkVisibility() && !spared.test(button.ariaLabel ?? ''),
      );
    for (const button of pressable(wanted)) {
      if (!button.isConnected) continue;
      button.click();
      await new Promise((resolve) => setTimeout(resolve, 30));
      const answer = pressable('dialog').at(-1);
      if (wanted === 'main') answer?.click();
    }
  }, role);
}
