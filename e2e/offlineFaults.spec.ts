import { expect, type Page, type Route } from '@playwright/test';

import { startOnline } from './online';
import { test } from './shop';

interface Fault {
  name: string;
  befall: (route: Route) => Promise<void>;
}

const refuse = (status: number) => (route: Route) =>
  route.fulfill({
    status,
    headers: { 'access-control-allow-origin': '*' },
    json: { message: `Refused with ${status}.` },
  });

const FAULTS: Fault[] = [
  {
    name: 'the reply is lost after the write',
    async befall(route) {
      await route.fetch();
      await route.abort();
    },
  },
  { name: 'the line is cut before it', befall: (route) => route.abort() },
  { name: 'no answer comes for 20 seconds', befall: () => new Promise((resolve) => setTimeout(resolve, 21_000)) },
  { name: 'a 409', befall: refuse(409) },
  { name: 'a 422', befall: refuse(422) },
  { name: 'a 500', befall: refuse(500) },
];

test('whatever befalls a sale, after the next try it exists once', async ({ page }) => {
  test.slow();
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
  await openRegister(page);
  for (const [index, { name, befall }] of FAULTS.entries()) {
    await test.step(name, async () => {
      await page.getByPlaceholder('Search or scan barcode').fill('hair');
      await button(/^Haircut/).click();
      await button(/^Charge/).click();
      await befallNextSale(page, befall);
      await button('Complete sale · 30.00').click();
      await expect(page.getByText('Sale failed')).toBeVisible({ timeout: 30_000 });
      await button('Complete sale · 30.00').click();
      await expect(page.getByText('Sale complete')).toBeVisible();
      await button('Next sale').click();
      expect(await countSales(page)).toBe(index + 1);
    });
  }
});

/** A workspace with a haircut for 30 pesos, and an open shift. */
async function openRegister(page: Page): Promise<void> {
  page.setDefaultTimeout(15_000);
  await startOnline(page);
  await page.evaluate(async () => {
    await shopApi?.post('/products', { name: 'Haircut', type: 'service', selling_price: 30 });
    await shopApi?.post('/pos/sessions/open', { terminal_id: 'local-terminal', opening_cash: 500 });
  });
  await page.goto('/online');
}

async function befallNextSale(page: Page, befall: Fault['befall']): Promise<void> {
  await page.route(
    (url) => url.pathname.endsWith('/pos/transactions'),
    (route) => (route.request().method() === 'POST' ? befall(route) : route.fallback()),
    { times: 1 },
  );
}

function countSales(page: Page): Promise<number | undefined> {
  return page.evaluate(async () => (await shopApi?.get<{ total: number }>('/pos/transactions'))?.data.total);
}
