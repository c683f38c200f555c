import type { Page } from '@playwright/test';

import { unlock } from '../e2e/shop';
import { median, printRow } from './tools/measure';
import { inShop } from './tools/shopInBrowser';
import { timeWork } from './tools/workInBrowser';

const RECORDS = { few: 50, many: 2000 };
const ROUNDS = 7;

/** Sells a lot of each amount of records, one piece at a time. */
async function sellLots(page: Page): Promise<void> {
  await page.evaluate(async (amounts) => {
    const api = globalThis.shopApi;
    if (!api) throw new Error('The shop does not answer.');
    const { data: shift } = await api.post('/pos/sessions/open', { terminal_id: 'local-terminal', opening_cash: 0 });
    for (const [name, records] of Object.entries(amounts)) {
      const goods = { name, type: 'physical', is_trackable: true, track_batches: true, selling_price: 10 };
      const { data: product } = await api.post('/products', goods);
      const lot = { product_id: product.id, quantity: records, unit_cost: 5, lot_number: name };
      const receipt = { received_date: '2026-03-01', items: [{ ...lot, expiry_date: '2099-12-31' }] };
      const { data: draft } = await api.post('/inventory/goods-receipts', receipt);
      await api.post(`/inventory/goods-receipts/${draft.data.id}/confirm`);
      for (let sale = 0; sale < records; sale += 1) {
        await api.post('/pos/transactions', {
          session_id: shift.id,
          customer_name: `Buyer ${sale}`,
          items: [{ product_id: product.id, quantity: 1, unit_price: 10 }],
          payments: [{ payment_method_id: 'pm_cash', amount: 10 }],
        });
      }
    }
  }, RECORDS);
}

/** Opens a trace that was read before, so that only drawing is measured, and switches to its other tab. */
async function timeTrace(page: Page, lot: string) {
  await page.goto(`/online/distribution`);
  await unlock(page);
  await page.getByRole('textbox', { name: 'Product, lot, recipient, ref no' }).fill(lot);
  await page.getByText(`“${lot}”`).waitFor();
  const row = page.getByRole('button', { name: `Open ${lot}` }).first();
  const records = page.getByRole('tab', { name: 'Records' });
  await row.click();
  await records.waitFor();
  await page.getByRole('button', { name: /^Back/ }).click();
  // What the way there has started ends first, and what is measured is drawn whole.
  const settle = () => page.waitForTimeout(1000);
  await settle();
  const draw = await timeWork(page, async () => {
    await row.click();
    await records.waitFor();
    await settle();
  });
  const turn = await timeWork(page, async () => {
    await page.getByRole('tab', { name: 'Recipients' }).click();
    await settle();
  });
  return { draw, turn };
}

await inShop(async (page) => {
  await sellLots(page);
  const times = { few: new Array<{ draw: number; turn: number }>(), many: new Array<{ draw: number; turn: number }>() };
  for (let round = 0; round < ROUNDS; round += 1) {
    times.few.push(await timeTrace(page, 'few'));
    times.many.push(await timeTrace(page, 'many'));
  }
  const row = (name: string, part: 'draw' | 'turn') =>
    printRow(
      `${name}, ${RECORDS.many} records (floor: ${RECORDS.few})`,
      median(times.many.map((time) => time[part])),
      median(times.few.map((time) => time[part])),
    );
  row('lot’s trace', 'draw');
  row('its other tab', 'turn');
});
