import { expect, type Page } from '@playwright/test';

import { startOnline } from './online';
import { pressBack, startShop, test } from './shop';

test('support gets a picture, and its answer shows as a dot', async ({ page, context }) => {
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  const answer = (body: string, resolved: boolean) =>
    page.evaluate((reply) => shopApi?.post('/support/chat/answer', reply), { body, resolved });
  await startOnline(page);
  await button('Chat with support').click();
  await expect(page.getByText('We usually reply within business hours.')).toBeVisible();
  await expect(button('Send message')).toBeDisabled();
  // The page that they write about may be another one.
  await page.getByLabel('Message', { exact: true }).fill('The total looks');
  await pressBack(page);
  await button('Chat with support').click();
  await expect(page.getByLabel('Message', { exact: true })).toHaveValue('The total looks');

  const chooser = page.waitForEvent('filechooser');
  await button('Attach an image').click();
  await (await chooser).setFiles('assets/icon.png');
  await expect(page.getByText('icon.png')).toBeVisible();
  await context.setOffline(true);
  await button('Send message').click();
  await expect(page.getByText('Connect to the internet to chat with Quorvel Support.')).toBeVisible();
  await context.setOffline(false);
  // It was corrected since, and nobody is asked about the first try.
  await page.getByLabel('Message', { exact: true }).fill('The total looks wrong.');
  await button('Send message').click();
  await button('Open image').click();
  await expect.poll(() => drawnWidth(page)).toBeGreaterThan(0);
  await button('Close image').click();
  await expect(page.getByLabel('Message', { exact: true })).toHaveValue('');
  await expect(page.getByText('The total looks wrong.')).toBeVisible();

  await page.goto('/online/dashboard');
  await expect(button('Chat with support')).toBeVisible();
  await answer('Thank you, it is mended.', true);
  await page.reload();
  const read = page.waitForResponse(/\/support\/chat\/read$/);
  await button('Chat with support, 1 unread').click();
  await expect(page.getByText('Thank you, it is mended.')).toBeVisible();
  await expect(page.getByText('This conversation was marked resolved.')).toBeVisible();
  await read;
  await page.goto('/online/dashboard');
  await expect(button('Chat with support')).toBeVisible();
});

test('a shop on its own device writes to support, and asks no server before that', async ({ page }) => {
  const asked: (string | undefined)[] = [];
  page.on('request', (request) => {
    if (request.method() === 'GET' && request.url().includes('/support/chat')) {
      asked.push(request.headers().authorization);
    }
  });
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  await startShop(page);
  await expect(button('Chat with support')).toBeVisible();
  expect(asked).toEqual([]);
  await button('Account').click();
  const chat = /\/support\/chat$/;
  await page.route(chat, (route) => route.abort());
  await page.getByText('Message the Quorvel team').click();
  const noInternet = page.getByText('Connect to the internet to chat with Quorvel Support.');
  await expect(noInternet).toBeVisible();
  await page.unroute(chat);
  await page.route(chat, async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 2000));
    await route.fallback();
  });
  await button('Retry').click();
  await expect(button('Retry')).toBeDisabled();
  await expect(noInternet).toBeVisible();
  await expect(page.getByText('We usually reply within business hours.')).toBeVisible();
  await page.getByLabel('Message', { exact: true }).fill('How do I add a cashier?');
  await button('Send message').click();
  await expect(page.getByText('How do I add a cashier?')).toBeVisible();
  await expect(page.getByLabel('Message', { exact: true })).toHaveValue('');
  expect(new Set(asked).size).toBe(1);
  expect(asked[0]).toMatch(/^Bearer [\da-f-]{36}$/);
});

/** The largest picture on the page. */
function drawnWidth(page: Page): Promise<number> {
  return page.evaluate(() =>
    Math.max(...Array.from(document.images, ({ complete, naturalWidth }) => (complete ? naturalWidth : 0))),
  );
}
