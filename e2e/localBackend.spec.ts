import { expect, type Page } from '@playwright/test';

import { startShop, test, unlock } from './shop';

test('a request from the page is answered from the device database, also after a restart', async ({ page }) => {
  await startShop(page);
  const added = await page.evaluate(async () => {
    const reply = await shopApi?.post('/payment-methods', { name: 'Palawan Pay', type: 'ewallet' });
    return reply?.status;
  });
  expect(added).toBe(201);

  await page.reload();
  await unlock(page);
  const shop = await page.evaluate(async () => ({
    users: (await shopApi?.get('/users'))?.data,
    methods: (await shopApi?.get('/payment-methods'))?.data,
    missing: await shopApi
      ?.get('/support/chat')
      .catch((error: { response: { status: number } }) => error.response.status),
  }));
  expect(shop).toMatchObject({
    users: { data: { total: 1, data: [{ first_name: 'Maria', role_id: 'role_owner' }] } },
    missing: 501,
  });
  expect(JSON.stringify(shop.methods)).toContain('Palawan Pay');
  expect(JSON.stringify(shop.users)).not.toMatch(/salt|hash/);
});

test('on a full disk a save is refused with the reason, and works again once there is room', async ({
  page,
  baseURL,
}) => {
  await startShop(page);
  const disk = await page.context().newCDPSession(page);
  const limit = (quotaSize?: number) =>
    disk.send('Storage.overrideQuotaForOrigin', {
      origin: baseURL ?? '',
      ...(quotaSize !== undefined && { quotaSize }),
    });

  await limit(1);
  expect(await importProducts(page)).toContain('There is not enough free space.');
  await limit();
  expect(await importProducts(page)).toContain('"products_created":5000');
});

test('when the database stops, every page says how to go on', async ({ page }) => {
  await startShop(page);
  await Promise.all(
    page.workers().map((worker) =>
      worker.evaluate(() => {
        setTimeout(() => {
          throw new Error('Gone');
        });
      }),
    ),
  );
  const advice = 'The database stopped. Reload the page.';
  const ask = () =>
    page.evaluate(async () => (await shopApi?.get('/payment-methods', { validateStatus: () => true }))?.data);
  await expect.poll(ask).toMatchObject({ message: advice });
  expect(await ask()).toMatchObject({ message: advice });

  await page.getByRole('button', { name: 'Account', exact: true }).click();
  await page.getByRole('button', { name: 'Log out', exact: true }).click();
  await page.getByRole('button', { name: 'Sign out', exact: true }).click();
  await expect(page.getByText(advice)).toBeVisible();
  await page.reload();
  await unlock(page);
});

function importProducts(page: Page) {
  return page.evaluate(async () => {
    const file = new FormData();
    const rows = Array.from({ length: 5000 }, (_, row) => `Product ${row},1`);
    file.append('file', new Blob([['name,selling_price', ...rows].join('\n')]), 'products.csv');
    const reply = await shopApi?.post('/products/import', file, { validateStatus: () => true });
    return JSON.stringify(reply?.data);
  });
}
