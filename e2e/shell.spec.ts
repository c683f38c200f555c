import { expect, type Page } from '@playwright/test';

import { leaveFor, openPage, OWNER, pressBack, startShop, test, unlock } from './shop';

const CASHIER = { name: 'Ana Cruz', pin: '2222' };

test('people find what their role may open, and what needs their attention', async ({ page, viewport }) => {
  const phone = (viewport?.width ?? 0) < 768;
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  const openGroup = (name: string) => (phone ? button(name).click() : Promise.resolve());
  await startShop(page);
  await fillShop(page);

  await openGroup('Inventory');
  await button('Products').click();
  await button('Price List').click();
  await expect(page.getByRole('heading', { name: 'Price List' })).toBeVisible();
  await openGroup('Finance');
  if (!phone) await button('Accounts Receivable').click();
  await page.getByRole('button', { name: /^Credit Notes/ }).click();
  await expect(page.getByText('Credit Notes is coming soon')).toBeVisible();
  await expect(button('Reports')).toBeVisible();

  await button('Account').click();
  await button('Log out').click();
  await button('Sign out').click();
  await unlock(page, CASHIER);
  await openGroup('Finance');
  await expect(button(phone ? 'Payments' : 'Transactions')).toBeVisible();
  await expect(button('Reports')).toHaveCount(0);
  await page.goto('/online/products/form');
  await unlock(page, CASHIER);
  await expect(page.getByText('Your role can’t open this page')).toBeVisible();
  await expect(page.getByLabel('Product name')).toHaveCount(0);
  await page.goto('/online/dashboard');
  await unlock(page, CASHIER);

  await button('Account').click();
  await button('Log out').click();
  await button('Sign out').click();
  await button(OWNER.name).click();
  await unlock(page);
  await button('Notifications, 1 new').click();
  await button('2 products out of stock').click();
  await expect(page).toHaveURL('/online/stock');
  if (!phone) {
    // A page that the menu didn't open may lie below its edge.
    await page.setViewportSize({ width: 1280, height: 600 });
    await openPage(page, '/online/payment-methods');
    const current = page.getByRole('navigation').getByRole('button', { name: 'Payment Methods' });
    await expect(current).toBeInViewport({ ratio: 1 });
  }
});

test('the browser leads back page by page, also after a menu and a reload', async ({ page }) => {
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
  const open = (path: string) => openPage(page, path);
  await startShop(page, { withSampleData: true });
  await open('/online/suppliers');
  await button('Add supplier').click();
  await expect(page.getByLabel('Supplier name')).toBeVisible();
  await pressBack(page);
  await expect(page).toHaveURL('/online/suppliers');
  await open('/online/products');
  await button('Open Bath Soap').click();
  await button('Edit').click();
  await expect(page.getByLabel('Product name')).toHaveValue('Bath Soap');
  await pressBack(page);
  // The address follows the page.
  await expect(page).toHaveTitle(/^Bath Soap/);
  await expect(page).toHaveURL(/\/products\/[0-9a-f-]+$/);
  await page.reload();
  await unlock(page);
  await pressBack(page);
  await expect(button('Open Bath Soap')).toBeVisible();
});

test('a menu leads away from a record even if the browser is slow to go back', async ({ page }) => {
  await page.addInitScript(() => {
    const go = history.go.bind(history);
    history.go = (steps) => void setTimeout(() => go(steps), 150);
  });
  await startShop(page, { withSampleData: true });
  await openPage(page, '/online/products');
  await page.getByRole('button', { name: 'Open Bath Soap' }).click();
  await expect(page).toHaveTitle(/^Bath Soap/);
  await openPage(page, '/online/suppliers');
  await page.waitForTimeout(500);
  await expect(page).toHaveURL('/online/suppliers');
  await expect(page).toHaveTitle(/^Suppliers/);
});

test('a menu stays in the app after a step back on the lock screen', async ({ page }) => {
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  await page.clock.install();
  await startShop(page, { withSampleData: true });
  await openPage(page, '/online/products');
  await button('Open Bath Soap').click();
  await button('Edit').click();
  await page.getByLabel('Product name').fill('Soap');
  await leaveFor(page, '05:01');
  await expect(page.getByLabel('PIN', { exact: true })).toBeVisible();
  await pressBack(page);
  await unlock(page);
  await expect(page.getByLabel('Product name')).toHaveValue('Soap');
  await openPage(page, '/online/suppliers');
  await button('Discard and leave').click();
  await expect(page).toHaveTitle(/^Suppliers/);
  await expect(page).toHaveURL('/online/suppliers');
});

test('a screen that crashes leaves the way to the others open, and can be tried again', async ({ page, viewport }) => {
  test.skip((viewport?.width ?? 0) >= 768, 'The screen that is broken here shows on phones.');
  const tab = (name: string) => page.getByRole('button', { name, exact: true });
  await startShop(page);
  // Only the inventory hub writes this label in lower case.
  await page.evaluate(`
    const lower = String.prototype.toLowerCase;
    String.prototype.toLowerCase = function () {
      if (String(this) === 'Price List') throw new Error('A fault in one screen');
      return lower.call(this);
    };
    addEventListener('mend', () => (String.prototype.toLowerCase = lower));
  `);
  await tab('Inventory').click();
  await expect(page.getByRole('alert')).toContainText('Something went wrong');
  await tab('Finance').click();
  await expect(tab('Reports')).toBeVisible();

  await tab('Inventory').click();
  await page.getByText('Tap to retry').click();
  await expect(page.getByRole('alert')).toBeVisible();
  await page.evaluate(() => dispatchEvent(new Event('mend')));
  await page.getByText('Tap to retry').click();
  await expect(tab('Stock Levels')).toBeVisible();
});

test('changing the screen only refreshes the bell’s figures once they are five minutes old', async ({
  page,
  viewport,
}) => {
  test.skip((viewport?.width ?? 0) >= 768, 'On a tablet one bell stays in sight.');
  await page.clock.install();
  await startShop(page);
  const tab = (name: string) => page.getByRole('button', { name, exact: true });
  await expect(page.getByText('Quick Actions')).toBeVisible();
  let computed = 0;
  await page.exposeFunction('countFigures', () => (computed += 1));
  await page.evaluate(`shopApi.interceptors.request.use((request) => {
    if (request.url === '/dashboard') countFigures();
    return request;
  })`);

  await tab('Inventory').click();
  await expect(tab('Stock Levels')).toBeVisible();
  await page.clock.runFor('04:00');
  await tab('Finance').click();
  await expect(tab('Reports')).toBeVisible();
  expect(computed).toBe(0);
  await page.clock.runFor('01:01');
  await expect.poll(() => computed).toBe(1);
});

function fillShop(page: Page) {
  return page.evaluate(async ({ name, pin }) => {
    await shopApi?.post('/users/invite', { name, pin, role_id: 'role_cashier' });
    for (const product of ['Rice', 'Soap']) await shopApi?.post('/products', { name: product, selling_price: 10 });
  }, CASHIER);
}
