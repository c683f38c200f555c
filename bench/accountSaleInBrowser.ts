/*
 * Times two things at the register in a browser: a letter typed into the customer search, in a
 * shop of 50 and in one of 5000 customers, and completing an order on account beside its own
 * request. atRegister gets both sizes with the steps to fill the shop, wait for it and work in it.
 * The median of the search at each size is kept in a map and printed once both are done, while
 * orders are timed in the small shop only. Both measurements start from the bare register, so each
 * has to close its dialogs before the next one begins.
 */
import type { CDPSession, Page } from '@playwright/test';

import { atRegister, timeRequest, timeTap, watchDrawn } from './tools/atRegister';
import { median, printRow } from './tools/measure';

/**
 * fillShop makes 40 customers that the letters find and fills up the rest with names from Aaa 0
 * on, so 50 leaves Aaa 0 to Aaa 9. Aaa 1 is used below, so neither number may be less than 42.
 */
const CUSTOMERS = { few: 50, many: 5000 };
/** Each finds four customers, and nobody else. */
const LETTERS = 'bdfghjkmpq';
const SALES = 15;
const REFRESHED_MS = 500;

const keys = new Map<number, number>();

await atRegister([CUSTOMERS.few, CUSTOMERS.many], {
  fill: fillShop,
  ready: (page) => page.getByRole('button', { name: /^Haircut/ }).waitFor(),
  request: '/orders/complete',
  work: async (page, devtools, customers) => {
    keys.set(customers, await timeSearch(page));
    if (customers === CUSTOMERS.few) await measureOrders(page, devtools);
  },
});
printRow(
  `letter to customers, ${CUSTOMERS.many} of them (floor: ${CUSTOMERS.few})`,
  keys.get(CUSTOMERS.many) ?? 0,
  keys.get(CUSTOMERS.few) ?? 0,
);

async function openPicker(page: Page): Promise<void> {
  await page.getByRole('button', { name: /^Haircut/ }).tap();
  await page.getByRole('button', { name: /^Review sale/ }).tap();
  await page.getByRole('button', { name: 'Browse customers' }).tap();
}

/** From a key until its customers are drawn. */
async function timeSearch(page: Page): Promise<number> {
  await openPicker(page);
  const field = page.getByPlaceholder('Search customers');
  const times = [];
  for (const letter of LETTERS) {
    await field.fill('');
    // The emptied field lists everybody again, so the names found by the previous letter can't be
    // taken for an answer to this one.
    await page.getByText('Aaa 1', { exact: true }).waitFor();
    await page.waitForTimeout(REFRESHED_MS);
    // Set before the key is pressed, because the measurement begins with that keydown. For the
    // letter b it waits for bb 3.
    await watchDrawn(page, 'keydown', `${letter}${letter} 3`);
    await field.press(letter);
    times.push(await page.evaluate(() => globalThis.shown));
  }
  await field.fill('');
  // Two dialogs are open. The upper one goes first, and then a single Close button is left for the
  // next locator to match.
  await page.getByRole('button', { name: 'Close' }).last().tap();
  await page.getByRole('button', { name: 'Close' }).tap();
  return median(times);
}

async function measureOrders(page: Page, devtools: CDPSession): Promise<void> {
  const times: { order: number[]; request: number[] } = { order: [], request: [] };
  for (let run = 0; run < SALES; run += 1) {
    await openPicker(page);
    await page.getByRole('button', { name: /^Aaa 1 / }).tap();
    await page.getByRole('button', { name: /^Complete order/ }).tap();
    // A locator is looked up when it is used, so this can be prepared before the button is drawn.
    const complete = page.getByRole('button', { name: /^Complete order · / });
    times.order.push(await timeTap(page, devtools, complete, 'Order SO-'));
    times.request.push(await timeRequest(page));
    await page.getByRole('button', { name: 'Next sale' }).tap();
    await page.getByRole('dialog').waitFor({ state: 'detached' });
    // The register reads its figures again after an order.
    await page.waitForTimeout(REFRESHED_MS);
  }
  printRow('order on account (floor: its request)', median(times.order), median(times.request));
}

/** Runs in the page. */
async function fillShop(customers: number) {
  const api = globalThis.shopApi;
  if (!api) throw new Error('The shop does not answer.');
  // A function that runs in the page can't reach the constants of this module, so the letters are
  // repeated here and have to stay the same as LETTERS.
  const found = Array.from('bdfghjkmpq').flatMap((letter) => [0, 1, 2, 3].map((n) => `${letter}${letter} ${n}`));
  const others = Array.from({ length: customers - found.length }, (_, number) => `Aaa ${number}`);
  for (const name of [...found, ...others]) await api.post('/customers', { type: 'company', company_name: name });
  await api.post('/products', { name: 'Haircut', type: 'service', selling_price: 100 });
  await api.post('/pos/sessions/open', { terminal_id: 'local-terminal', opening_cash: 0 });
}
