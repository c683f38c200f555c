import type { CDPSession, Page } from '@playwright/test';

import { timeTap } from './atRegister';

/**
 * Takes the money for what is in the cart, and answers how long the cashier waited for it to be recorded. `before` runs
 * just before the last tap.
 */
export async function sell(page: Page, devtools: CDPSession, before?: () => Promise<unknown>): Promise<number> {
  await page.getByRole('button', { name: 'Charge', exact: true }).tap();
  await before?.();
  const time = await timeTap(
    page,
    devtools,
    page.getByRole('button', { name: /^(Complete|Queue offline) sale/ }),
    'Sale complete',
  );
  await page.getByRole('button', { name: 'Next sale' }).tap();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  return time;
}

/** The same ten in both shops. The register looks for nothing when a sale begins. */
export async function findCards(page: Page): Promise<void> {
  await page.getByPlaceholder('Search or scan barcode').fill('Product 0000');
  await card(page, 9).waitFor();
}

export function card(page: Page, number: number) {
  return page.getByRole('button', { name: `Product 0000${number}` });
}

/** Runs in the page. */
export async function fillRegister(count: number) {
  const api = globalThis.shopApi;
  if (!api) throw new Error('The shop does not answer.');
  const names = Array.from({ length: count }, (_, number) => `Product ${String(number).padStart(5, '0')}`);
  const rows = names.map((name, number) => `${name},SKU-${number},Category ${number % 20},physical,pc,5,10`);
  const file = new Blob([['name,sku,category,type,base_unit,cost_price,selling_price', ...rows].join('\n')]);
  const form = new FormData();
  form.append('file', file, 'products.csv');
  await api.post('/products/import', form);
  const { data: found } = await api.get('/products', { params: { search: 'Product 0000', per_page: 10 } });
  const items = found.data.map(({ id }: { id: string }) => ({ product_id: id, quantity: 1000, unit_cost: 5 }));
  const { data: delivery } = await api.post('/inventory/goods-receipts', { received_date: '2026-01-02', items });
  await api.post(`/inventory/goods-receipts/${delivery.data.id}/confirm`);
  await api.post('/pos/sessions/open', { terminal_id: 'local-terminal', opening_cash: 0 });
}
