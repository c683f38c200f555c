/*
 * Measures how long the page works to draw a customer's statement with 5000 entries, with one of
 * 50 as the floor. The ledgers are filled once through the shop's API, and then each round opens
 * both customers and draws their statements.
 */
import type { Page } from '@playwright/test';

import { unlock } from '../e2e/shop';
import { median, printRow } from './tools/measure';
import { inShop } from './tools/shopInBrowser';
import { timeWork } from './tools/workInBrowser';

const ENTRIES = { few: 50, many: 5000 };
const ROUNDS = 5;

/** Two customers, each with as many entries in the ledger; gives their ids. */
async function fillLedgers(page: Page): Promise<{ few: string; many: string }> {
  return page.evaluate(async ({ few, many }) => {
    const api = globalThis.shopApi;
    if (!api) throw new Error('The shop does not answer.');
    const owing = async (entries: number) => {
      const { data } = await api.post('/customers', { type: 'company', company_name: `${entries} entries` });
      // Every entry is a debt of 1, so the number of entries is also the sum owed: 50 entries make
      // ₱50.00 and 5000 make ₱5,000.00. The calls below wait for these sums, so they change
      // together with ENTRIES.
      for (let entry = 1; entry <= entries; entry += 1) {
        await api.post(`/customers/${data.id}/credit/adjust`, { amount: 1, description: `Old debt ${entry}` });
      }
      return data.id;
    };
    return { few: await owing(few), many: await owing(many) };
  }, ENTRIES);
}

/** Draws it a second time, because the first time also reads the ledger. */
async function timeAllActivity(page: Page, customer: string, owed: string): Promise<number> {
  await page.goto(`/online/customer/${customer}`);
  await unlock(page);
  const tab = (name: string) => page.getByRole('tab', { name, exact: true }).click();
  // Used twice, first untimed to have the ledger read and then as the work that is timed.
  const open = async () => {
    await tab('Statement');
    await page.getByText(/^Closing balance/).waitFor();
  };
  await tab('Credit & AR');
  await open();
  // The full sum shows that all entries have arrived, so the timed drawing doesn't include reading
  // them.
  await page.getByText(`Charges ${owed} · Payments ₱0.00`).waitFor();
  // Leaves the statement, so that opening it again has something to draw.
  await tab('Aging');
  // What the opening has started ends first.
  await page.waitForTimeout(1500);
  return timeWork(page, open);
}

await inShop(async (page) => {
  const customers = await fillLedgers(page);
  const times = { few: new Array<number>(), many: new Array<number>() };
  for (let round = 0; round < ROUNDS; round += 1) {
    times.few.push(await timeAllActivity(page, customers.few, '₱50.00'));
    times.many.push(await timeAllActivity(page, customers.many, '₱5,000.00'));
  }
  printRow(`all activity of ${ENTRIES.many} entries (floor: ${ENTRIES.few})`, median(times.many), median(times.few));
});
