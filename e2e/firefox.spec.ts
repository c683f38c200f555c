import { readdir, readFile } from 'node:fs/promises';
import { join } from 'node:path';

import { expect, test } from '@playwright/test';
import { launch, type Page } from 'puppeteer-core';

import { OWNER } from './shop';

/** Playwright would need a Firefox of its own making: this one runs as it is installed. */
test('a first day in Firefox, from the first start to the lock', async ({
  baseURL,
  launchOptions,
  viewport,
}, testInfo) => {
  const downloads = testInfo.outputPath();
  const browser = await launch({
    browser: 'firefox',
    executablePath: launchOptions.executablePath,
    defaultViewport: viewport,
    extraPrefsFirefox: { 'browser.download.folderList': 2, 'browser.download.dir': downloads },
  });
  const page = await browser.newPage();
  const button = (name: string) => page.locator(named(name));
  const press = async (...names: string[]) => {
    for (const name of names) await button(name).filter(isUncovered).click();
  };
  const open = (wanted: string) => page.evaluate((path) => shopPages?.[path]?.(), wanted);
  const type = async (field: string, text: string) => {
    // Only a scanner types into the next field at once.
    await new Promise((resolve) => setTimeout(resolve, 150));
    await page.locator(`input[aria-label="${field}"]`).fill(text);
  };
  /** Puppeteer’s `goBack` waits for another page, and some versions report none when the app keeps its page open. */
  const goBack = () => page.evaluate(() => window.history.back());
  const path = () => page.evaluate(() => window.location.pathname);
  const unlock = async () => {
    await type('PIN', OWNER.pin);
    await press('Sign in');
    await untilOpen(page);
  };

  try {
    await page.goto(baseURL ?? '');
    await press('Use offline');
    await type('Your name', OWNER.name);
    await type('PIN', OWNER.pin);
    await type('Confirm pin', OWNER.pin);
    await press('Create account', 'I have written it down');
    await type('Business name', 'Corner Store');
    await press('Start Selling');
    await untilOpen(page);

    await open('/online/suppliers');
    await press('Add supplier');
    await type('Supplier name', 'Mercury');
    await goBack();
    await press('Keep editing');
    await page.waitForSelector(named('Keep editing'), { hidden: true });
    expect(await path()).toBe('/online/supplier-form');
    await goBack();
    await press('Discard and leave');
    await press('Add supplier');
    await goBack();
    await button('Add supplier').wait();

    await page.evaluate(async () => {
      await shopApi?.post('/products', { name: 'Soap', type: 'service', selling_price: 10 });
    });
    await open('/online/hub/register');
    await press('Open POS Terminal');
    await type('Opening cash', '0');
    await press('Open shift', 'Soap', 'Charge');
    await button('Complete sale').wait();
    await goBack();
    await press('Charge', 'Complete sale', 'Next sale');
    await goBack();
    await button('Open POS Terminal').wait();

    await page.reload();
    await unlock();
    await open('/online/settings');
    await press('Backup & restore', 'Export backup');
    const backup = async () => {
      const name = (await readdir(downloads)).find((file) => file.endsWith('.json')) ?? '';
      return readFile(join(downloads, name), 'utf8').catch(() => '');
    };
    await expect.poll(backup).toContain('SI-000001');
    await open('/online/settings');
    await press('Sign out');
    await page.locator('[role=dialog] [aria-label="Sign out"]').click();
    await unlock();
  } catch (error) {
    await page.screenshot({ path: testInfo.outputPath('page.png') });
    throw error;
  } finally {
    await browser.close();
  }
});

test('a private window says that it keeps no data', async ({ baseURL, launchOptions: { executablePath } }) => {
  const extraPrefsFirefox = { 'browser.privatebrowsing.autostart': true };
  const browser = await launch({ browser: 'firefox', executablePath, extraPrefsFirefox });
  try {
    const page = await browser.newPage();
    await page.goto(baseURL ?? '');
    await page.locator('::-p-text(This browser keeps no data here)').wait();
  } finally {
    await browser.close();
  }
});

function named(button: string): string {
  return `[role=button][aria-label^="${button}"]`;
}

/** A sheet leaves slowly, and takes what is pressed meanwhile. Then the place of the last tap is guarded for a moment. */
function isUncovered(element: Element): boolean {
  element.scrollIntoView({ block: 'nearest' });
  const { x, y, width, height } = element.getBoundingClientRect();
  return element.contains(document.elementFromPoint(x + width / 2, y + height / 2));
}

async function untilOpen(page: Page): Promise<void> {
  await page.waitForFunction(() => globalThis.shopApi !== undefined);
}
