import { expect } from '@playwright/test';

import { startShop, test, unlock } from './shop';

test('a link that somebody made up shows nothing foreign and breaks no page', async ({ page }) => {
  await startShop(page, { withSampleData: true });
  const categories = await page.evaluate(async () => (await shopApi?.get('/products/categories'))?.data);
  await page.goto(`/online/products/categories%2F${categories.data[0].id}`);
  await unlock(page);
  await expect(page.getByText('Product not found.')).toBeVisible();

  await page.goto('/online/products/form?id=categories');
  await unlock(page);
  await expect(page.getByText('Could not load this product.')).toBeVisible();

  await page.goto('/online/stock?search=rice&search=soap');
  await unlock(page);
  await expect(page.getByText('“rice”')).toBeVisible();
  await expect(page.getByText('1 item', { exact: true })).toBeVisible();
});

test('the server survives requests for impossible paths', async ({ request }) => {
  for (const path of ['/%00', '/%zz', `/${'a'.repeat(300)}`]) {
    expect((await request.get(path)).status(), path).toBe(404);
  }
  expect((await request.get('/')).status()).toBe(200);
});
