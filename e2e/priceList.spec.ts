import { readFile } from 'node:fs/promises';

import { expect } from '@playwright/test';

import { countPrintedFrames } from './printer';
import { startShop, test, unlock } from './shop';

test('the price list goes out as a file and on paper, with the prices that were chosen', async ({ page }) => {
  await countPrintedFrames(page);
  await startShop(page);
  await page.evaluate(async () => {
    const { data: levels } = (await shopApi?.get('/price-levels')) ?? {};
    const wholesale = levels.data.find(({ name }: { name: string }) => name === 'Wholesale').id;
    for (const name of ['Soap, white', 'Syrup']) {
      const price_levels = [{ price_level_id: wholesale, price: 8.5 }];
      await shopApi?.post('/products', { name, selling_price: 10, price_levels });
    }
  });
  await page.goto('/online/products/price-list');
  await unlock(page);
  await expect(page.getByText('2 products')).toBeVisible();
  await expect(page.getByText(/₱8.50/)).toHaveCount(2);

  await page.getByPlaceholder('Search name or barcode').fill('soap');
  await expect(page.getByText('1 product', { exact: true })).toBeVisible();
  const download = page.waitForEvent('download');
  await page.getByRole('button', { name: 'Export CSV' }).click();
  const lines = (await readFile(await (await download).path(), 'utf8')).split('\n');
  expect(lines).toHaveLength(2);
  expect(lines[1]).toMatch(/"Soap, white",,.*10\.00.*8\.50/);

  await page.getByRole('button', { name: 'Print', exact: true }).click();
  const options = page.getByRole('dialog', { name: 'Print options' });
  await options.getByRole('checkbox', { name: 'Selling Price (base)' }).click();
  await options.getByRole('button', { name: 'Print' }).click();
  const paper = page.frameLocator('iframe');
  await expect(paper.getByText('Soap, white')).toBeAttached();
  await expect(paper.getByText('Selling Price')).toHaveCount(0);
  await expect(page.getByRole('dialog')).toHaveCount(0);
  expect(await page.evaluate(() => globalThis.printedFrames)).toBe(1);
});
