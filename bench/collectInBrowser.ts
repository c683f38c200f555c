/*
 * Measures how long a key in the amount of a payment keeps the page busy for a customer with 300
 * open orders, with a customer of 5 as the floor. Both customers are created once through the
 * shop's API, and then each round opens their pages in turn and types the same amount.
 */
import type { Page } from '@playwright/test';

import { unlock } from '../e2e/shop';
import { timeKeys } from './tools/keysInBrowser';
import { median, printRow } from './tools/measure';
import { inShop } from './tools/shopInBrowser';

const ORDERS = { few: 5, many: 300 };
const ROUNDS = 5;

/** Opens orders for two customers; gives their ids. */
async function sellOnCredit(page: Page): Promise<{ few: string; many: string }> {
  // Runs in the page, where the constants of this module don't exist, so the numbers of orders are
  // passed in as an argument.
  return page.evaluate(async ({ few, many }) => {
    const api = globalThis.shopApi;
    if (!api) throw new Error('The shop does not answer.');
    const { data: haircut } = await api.post('/products', { name: 'Haircut', type: 'service', selling_price: 100 });
    const items = [{ product_id: haircut.id, quantity: 1, unit_price: 100 }];
    const owing = async (orders: number) => {
      const { data: customer } = await api.post('/customers', { type: 'company', company_name: `${orders} orders` });
      for (let order = 0; order < orders; order += 1) {
        await api.post('/orders/complete', { customer_id: customer.id, items });
      }
      return customer.id;
    };
    return { few: await owing(few), many: await owing(many) };
  }, ORDERS);
}

async function timeAmount(page: Page, customer: string): Promise<number> {
  // Loading the page anew drops what the previous round had typed and ticked.
  await page.goto(`/online/customer/${customer}`);
  await unlock(page);
  await page.getByRole('button', { name: 'Collect Payment' }).click();
  await page.getByRole('checkbox').first().click();
  return timeKeys(page.getByRole('textbox', { name: 'Amount' }), '12345.67');
}

await inShop(async (page) => {
  const customers = await sellOnCredit(page);
  const times = { few: new Array<number>(), many: new Array<number>() };
  // The two customers alternate, so a machine that becomes slower or faster meanwhile affects both
  // medians alike.
  for (let round = 0; round < ROUNDS; round += 1) {
    times.few.push(await timeAmount(page, customers.few));
    times.many.push(await timeAmount(page, customers.many));
  }
  printRow(
    `key in a payment, ${ORDERS.many} open orders (floor: ${ORDERS.few})`,
    median(times.many),
    median(times.few),
  );
});
