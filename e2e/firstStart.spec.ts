import { expect, test, type Page } from '@playwright/test';

import { openPage, OWNER, startShop, test as shopTest, unlock } from './shop';

const QUESTION = 'How will this device be used?';

test('the mode chosen at the first start is kept when the browser is closed', async ({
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
  await startShop(first.page);
  await expect(first.page).toHaveURL('/online/dashboard');

  await first.browser.close();

  const second = await start();
  await second.page.goto('/');
  await unlock(second.page);
  await expect(second.page).toHaveURL('/online/dashboard');
  await expect(second.page.getByText('Corner Store')).toBeVisible();
  await expect(second.page.getByText(QUESTION)).toBeHidden();

  // A page of the same origin: the app is left and lets go of its files.
  await second.page.goto('/favicon.ico');
  const stored = await readPrivateFiles(second.page);
  const readable = ['quorvel-mirelund.db', 'SQLite format 3', 'CREATE TABLE', 'app_mode'];
  expect(readable.filter((text) => stored.includes(text))).toEqual(['quorvel-mirelund.db']);
  expect(stored.length).toBeGreaterThan(100_000);
  await second.browser.close();
});

shopTest(
  'a full disk is told, a choice can be taken back, and another tab keeps it',
  async ({ baseURL, context, page }) => {
    const disk = await context.newCDPSession(page);
    await disk.send('Storage.overrideQuotaForOrigin', { origin: baseURL ?? '', quotaSize: 0 });
    await page.goto('/');
    await expect(page.getByText('There is not enough free space.')).toBeVisible();
    await disk.send('Storage.overrideQuotaForOrigin', { origin: baseURL ?? '' });
    await page.getByText('Tap to retry').click();
    await page.getByRole('button', { name: 'Sign in to Quorvel' }).click();
    await page.getByRole('button', { name: 'Back' }).click();
    await expect(page.getByText(QUESTION)).toBeVisible();
    await page.getByRole('button', { name: 'Use offline' }).click();
    const nextStep = 'Create the owner account';
    await expect(page.getByText(nextStep)).toBeVisible();

    const otherTab = await context.newPage();
    await otherTab.goto('/');
    await expect(otherTab.getByText('The app is already open in another tab.')).toBeVisible();
    await page.close();
    await otherTab.getByText('Tap to retry').click();
    await expect(otherTab.getByText(nextStep)).toBeVisible();

    // As where a browser keeps the page that somebody has left.
    await otherTab.evaluate(() => dispatchEvent(new PageTransitionEvent('pagehide', { persisted: true })));
    const lastTab = await context.newPage();
    await lastTab.goto('/');
    await expect(lastTab.getByText(nextStep)).toBeVisible();
  },
);

shopTest('a new shop can look around in sample data, once the device has the right date', async ({ page }) => {
  const wrong = page.getByText(/^Check the date\s*This device says it is January 1, 2020\./);
  const correct = async () => {
    await page.clock.setSystemTime(Date.now());
    await page.getByText('The date is right now').click();
  };
  await page.clock.setSystemTime('2020-01-01T12:00:00');
  await page.goto('/');
  await expect(wrong).toBeVisible();
  await expect(page.getByText(QUESTION)).toHaveCount(0);
  await correct();
  await expect(page.getByText(QUESTION)).toBeVisible();

  await startShop(page, { withSampleData: true, withReceiptHeader: false });
  await expect(page.getByText('Shampoo Sachet')).toBeVisible();
  await expect(page.getByText('Kanto Sari-Sari Store').first()).toBeVisible();
  const preferences = await page.evaluate(async () => {
    return (await shopApi?.get('/settings/tenant'))?.data.data.preferences;
  });
  expect(preferences).toEqual({ receipt_show_header: false });

  await page.clock.setSystemTime('2020-01-01T12:00:00');
  await page.getByRole('button', { name: 'New Sale' }).click();
  await expect(wrong).toBeVisible();
  await expect(page.getByRole('button', { name: 'Open shift' })).toHaveCount(0);
  await correct();
  await page.getByRole('button', { name: 'Open shift' }).click();
  await expect(page.getByRole('button', { name: /^Bath Soap/ })).toBeVisible();
});

test('a connection that breaks while the database loads is told, and the next try opens it', async ({
  page,
  context,
}) => {
  const told = page.getByText('Part of the app did not load. Check the connection and try again.');
  await context.route('**/db-worker-*.wasm', (route) => route.abort());
  await page.goto('/');
  await expect(told).toBeVisible();
  await context.unroute('**/db-worker-*.wasm');
  await context.route('**/db-worker-*.wasm', (route) => route.fulfill({ body: 'Sign in to this network' }));
  await page.reload();
  await expect(told).toBeVisible();
  await context.unroute('**/db-worker-*.wasm');
  await page.getByText('Tap to retry').click();
  await expect(page.getByText(QUESTION)).toBeVisible();
});

test('without its typeface the app uses the system’s, in the device’s colour scheme', async ({ page }) => {
  await page.route('**/*.ttf', (route) => route.abort());
  await page.emulateMedia({ colorScheme: 'light' });
  await page.goto('/');
  const title = page.getByRole('heading', { name: 'Quorvel Mirelund' });
  await expect(title).toHaveCSS('color', 'rgb(26, 26, 46)');
  await page.emulateMedia({ colorScheme: 'dark' });
  await expect(title).toHaveCSS('color', 'rgb(240, 240, 245)');

  // A hidden tab isn't told.
  await page.addInitScript(() => (MediaQueryList.prototype.addListener = () => {}));
  await page.reload();
  await expect(title).toHaveCSS('color', 'rgb(240, 240, 245)');
  await page.emulateMedia({ colorScheme: 'light' });
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await expect(title).toHaveCSS('color', 'rgb(26, 26, 46)');
});

/** Everything in the origin's private file storage, one character per byte. */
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

shopTest(
  'the pages are asked for again after a connection broke, or a network answered in their place',
  async ({ page }) => {
    const pages = '**/PagesRouter-*.js';
    const told = page.getByText('Part of the app did not load');
    await page.route(pages, (route) => route.abort());
    await page.goto('/');
    await page.getByRole('button', { name: 'Sign in to Quorvel' }).click();
    await expect(told).toBeVisible();
    await page.unroute(pages);
    await page.getByText('Tap to retry').click();
    await page.getByRole('button', { name: 'Back' }).click();
    await startShop(page, { isThere: true });
    await expect(page).toHaveURL('/online/dashboard');

    await page.route(pages, (route) => route.fulfill({ body: 'Sign in to this network' }));
    await page.reload();
    await page.getByLabel('PIN', { exact: true }).fill(OWNER.pin);
    await expect(told).toHaveCount(1);
    await expect(page.getByRole('button', { name: 'Tap to retry' })).toBeHidden();
    await page.getByRole('button', { name: 'Sign in' }).click();
    await expect(told).toBeVisible();
    await page.unroute(pages);
    await page.getByText('Tap to retry').click();
    await unlock(page);
    await expect(page).toHaveURL('/online/dashboard');
  },
);

test('a page whose version was replaced meanwhile loads the newer one by itself', async ({ page }) => {
  const asked: string[] = [];
  page.on('request', (request) => {
    if (request.isNavigationRequest()) asked.push(request.url());
  });
  // The server is there, and has no such file any more.
  await page.route('**/PagesRouter-*.js', (route) =>
    asked.length < 2 ? route.fulfill({ status: 404 }) : route.continue(),
  );
  await page.goto('/');
  await expect.poll(() => asked.length).toBe(2);
  await page.getByRole('button', { name: 'Sign in to Quorvel' }).click();
  await expect(page.getByLabel('Workspace')).toBeVisible();
});

shopTest('a page whose database has a newer version by now is loaded anew', async ({ context, page }) => {
  await startShop(page);
  let [pages, workers] = [0, 0];
  page.on('request', (request) => {
    if (request.isNavigationRequest()) pages += 1;
  });
  // The register's own database opens after the shop's.
  await context.route('**/db-worker-*.js', (route) => {
    workers += 1;
    return workers === 1 || pages > 1 ? route.continue() : route.fulfill({ status: 404 });
  });
  await page.reload();
  await expect.poll(() => pages).toBe(2);
  await unlock(page);
  await openPage(page, '/online');
  await expect(page.getByLabel('Opening cash')).toBeVisible();
});
