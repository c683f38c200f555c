/*
 * Measures keys in two fields of a new order: the quantity in an order of 100 lines beside one of
 * 5, and the product search among 10,000 products beside 100. Products are imported as CSV and
 * only ever added, so everything that needs the small catalogue is measured before the large
 * import. Each measurement opens a new order first.
 */
import type { Page } from '@playwright/test';

import { unlock } from '../e2e/shop';
import { timeKeys } from './tools/keysInBrowser';
import { median, printRow } from './tools/measure';
import { inShop } from './tools/shopInBrowser';

const LINES = { few: 5, many: 100 };
const PRODUCTS = { few: 100, many: 10_000 };
const ROUNDS = 3;

/** Services never run out. */
async function addProducts(page: Page, from: number, to: number): Promise<void> {
  // The range includes its start but not its end: 0 to 100 gives Product 0 to Product 99, and 100
  // to 10,000 then adds the other 9900 without a duplicate.
  await page.evaluate(
    async ([first, end]) => {
      const numbers = Array.from({ length: end - first }, (_, index) => first + index);
      const rows = numbers.map((number) => `Product ${number},SKU-${number},service,pc,10`);
      const form = new FormData();
      form.append('file', new Blob([['name,sku,type,base_unit,selling_price', ...rows].join('\n')]), 'products.csv');
      await globalThis.shopApi?.post('/products/import', form);
    },
    [from, to] as const,
  );
}

const search = (page: Page) => page.getByRole('textbox', { name: 'Search products to add' });

/** Begins an order, with the first products in it. */
async function openOrder(page: Page, lines: number): Promise<void> {
  await page.goto('/online/order-new');
  await unlock(page);
  // A first result shows that the search has products to find, before Enter is pressed in the
  // loop.
  await search(page).fill('SKU-1');
  await page
    .getByRole('button', { name: /^Product 1/ })
    .first()
    .waitFor();
  for (let line = 0; line < lines; line += 1) {
    await search(page).fill(`SKU-${line}`);
    await search(page).press('Enter');
    // Waits for each line before the next search, so no Enter gets lost. Text is matched in part,
    // so this finds both 1 line and 2 lines.
    await page.getByText(`Items · ${line + 1} line`).waitFor();
  }
}

async function timeQuantity(page: Page, lines: number): Promise<number> {
  await openOrder(page, lines);
  return timeKeys(page.getByRole('textbox', { name: /^Quantity of/ }).last(), '1234567');
}

async function timeSearches(page: Page, products: number): Promise<number[]> {
  await openOrder(page, 0);
  // The whole catalogue has been read.
  await search(page).fill(`SKU-${products - 1}`);
  await page.getByRole('button', { name: `Product ${products - 1}` }).waitFor();
  const times: number[] = [];
  for (let round = 0; round < ROUNDS; round += 1) times.push(await timeKeys(search(page), 'product 12'));
  return times;
}

await inShop(async (page) => {
  await addProducts(page, 0, PRODUCTS.few);
  const keys = { few: new Array<number>(), many: new Array<number>() };
  for (let round = 0; round < ROUNDS; round += 1) {
    keys.few.push(await timeQuantity(page, LINES.few));
    keys.many.push(await timeQuantity(page, LINES.many));
  }
  printRow(`key in an order of ${LINES.many} lines (floor: ${LINES.few})`, median(keys.many), median(keys.few));

  const fewProducts = await timeSearches(page, PRODUCTS.few);
  // The second number is the end of the range and not how many are added, so the shop has 10,000
  // products afterwards.
  await addProducts(page, PRODUCTS.few, PRODUCTS.many);
  const manyProducts = await timeSearches(page, PRODUCTS.many);
  const name = `letter, ${PRODUCTS.many.toLocaleString('en')} products (floor: ${PRODUCTS.few})`;
  printRow(name, median(manyProducts), median(fewProducts));
});
