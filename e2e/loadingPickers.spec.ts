import { expect } from '@playwright/test';

import { startOnline } from './online';
import { button, holdBack, openPage, test } from './shop';

const PICKERS = [
  ['/online/dashboard', /^Add Product/, /^Category/],
  ['/online/dashboard', /^Add Product/, /^Smallest unit/],
  ['/online/products', /^Category filter/],
  ['/online/products/branch-catalog', /^Add$/],
] as const;

test('a picker says that it is loading, and never that there is nothing, with and without a connection', async ({
  page,
  context,
}) => {
  await startOnline(page);
  await page.evaluate(() => shopApi?.post('/products', { name: 'Haircut', type: 'service', selling_price: 100 }));
  const answers = [await holdBack(page, '/products'), await holdBack(page, '/units')];
  const sheet = page.getByRole('dialog');
  for (const [place, ...presses] of PICKERS) {
    await openPage(page, place);
    for (const name of presses) await button(page, name).click();
    await expect(sheet.getByText('Loading…')).toBeVisible();
    await expect(sheet.getByText('Nothing found.')).toBeHidden();
    if (place !== PICKERS.at(-1)?.[0]) await page.keyboard.press('Escape');
  }
  await context.setOffline(true);
  for (const answer of answers) await answer();
  await expect(sheet.getByText('Loading…')).toBeHidden();
  await expect(sheet.getByText('Nothing found.')).toBeHidden();
  await context.setOffline(false);
  await expect(sheet.getByText('Haircut', { exact: true })).toBeVisible();
});
