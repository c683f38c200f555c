import { expect, test, type Page } from '@playwright/test';

import { startShop, unlock } from './shop';

const QUESTION = 'How will this device be used?';

test('the mode chosen at the first start is kept, in another tab and when the browser is closed', async ({
  baseURL,
  launchOptions,
  playwright,
  viewport,
}, testInfo) => {
  const start = async () => {
    const profile = testInfo.outputPath('profile');
    const browser = await playwright.chromium.launchPersistentContext(profile, { ...launchOptions, baseURL, viewport });
    return { browser, page: browser.pages()[0] ?? (await browser.newPage()) };
  };

  const first = await start();
  const disk = await first.browser.newCDPSession(first.page);
  await disk.send('Storage.overrideQuotaForOrigin', { origin: baseURL ?? '', quotaSize: 0 });
  await first.page.goto('/');
  await expect(first.page.getByText('database or disk is full')).toBeVisible();
  await disk.send('Storage.overrideQuotaForOrigin', { origin: baseURL ?? '' });
  await first.page.getByText('Tap to retry').click();
  await first.page.getByRole('button', { name: 'Sign in to Quorvel' }).click();
  await first.page.getByRole('button', { name: 'Back' }).click();
  await expect(first.page.getByText(QUESTION)).toBeVisible();
  await startShop(first.page);
  await expect(first.page).toHaveURL('/online/dashboard');

  const otherTab = await first.browser.newPage();
  await otherTab.goto('/');
  await expect(otherTab.getByText('The app is already open in another tab.')).toBeVisible();
  await first.page.close();
  await otherTab.getByText('Tap to retry').click();
  await unlock(otherTab);
  await expect(otherTab).toHaveURL('/online/dashboard');
  await first.browser.close();

  const second = await start();
  await second.page.goto('/');
  await unlock(second.page);
  await expect(second.page).toHaveURL('/online/dashboard');
  await expect(second.page.getByText('Not built yet')).toBeVisible();
  await expect(second.page.getByText(QUESTION)).toBeHidden();

  // A page of the same origin that leaves the app, and its hold on the files, behind.
  await second.page.goto('/favicon.ico');
  const stored = await readPrivateFiles(second.page);
  const readable = ['quorvel-mirelund.db', 'SQLite format 3', 'CREATE TABLE', 'app_mode'];
  expect(readable.filter((text) => stored.includes(text))).toEqual(['quorvel-mirelund.db']);
  expect(stored.length).toBeGreaterThan(100_000);
  await second.browser.close();
});

test('without its typeface the app shows in the system one, in the colours of the device', async ({ page }) => {
  await page.route('**/*.ttf', (route) => route.abort());
  await page.emulateMedia({ colorScheme: 'light' });
  await page.goto('/');
  const title = page.getByRole('heading', { name: 'Quorvel Mirelund' });
  await expect(title).toHaveCSS('color', 'rgb(26, 26, 46)');
  await page.emulateMedia({ colorScheme: 'dark' });
  await expect(title).toHaveCSS('color', 'rgb(240, 240, 245)');
});

/** Everything in the origin's private file storage, one character a byte. */
function readPrivateFiles(page: Page): Promise<string> {
  return page.evaluate(async () => {
    const readFolder = async (folder: FileSystemDirectoryHandle): Promise<string> => {
      let text = '';
      for await (const entry of folder.values()) {
        if (entry.kind === 'directory') text += await readFolder(entry);
        else text += new TextDecoder('latin1').decode(await (await entry.getFile()).arrayBuffer());
      }
      return text;
    };
    return readFolder(await navigator.storage.getDirectory());
  });
}
