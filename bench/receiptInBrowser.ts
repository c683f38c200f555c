import type { Page } from '@playwright/test';

import { unlock } from '../e2e/shop';
import { timeKeys } from './tools/keysInBrowser';
import { median, printRow } from './tools/measure';
import { inShop } from './tools/shopInBrowser';

const LINES = { few: 5, many: 100 };
const ROUNDS = 5;

/** Saves a draft for each amount of lines; gives their ids. */
async function saveDrafts(page: Page): Promise<{ few: string; many: string }> {
  return page.evaluate(async ({ few, many }) => {
    const api = globalThis.shopApi;
    if (!api) throw new Error('The shop does not answer.');
    const items: object[] = [];
    for (let line = 1; line <= many; line += 1) {
      const product = { name: `Product ${line}`, type: 'physical', is_trackable: true, track_batches: true };
      const { data } = await api.post('/products', { ...product, cost_price: 5, selling_price: 10 });
      items.push({ product_id: data.id, quantity: 1, unit_cost: 5, lot_number: 'L', expiry_date: '2099-12-31' });
    }
    const save = async (lines: number) => {
      const draft = { received_date: '2026-03-01', warehouse_id: 'main', items: items.slice(0, lines) };
      return (await api.post('/inventory/goods-receipts', draft)).data.data.id;
    };
    return { few: await save(few), many: await save(many) };
  }, LINES);
}

async function timeLot(page: Page, draft: string): Promise<number> {
  await page.goto(`/online/receive-new?id=${draft}`);
  await unlock(page);
  return timeKeys(page.getByLabel('Lot number').last(), 'LOT-2026-0042-ABCDEF');
}

await inShop(async (page) => {
  const drafts = await saveDrafts(page);
  const times = { few: new Array<number>(), many: new Array<number>() };
  for (let round = 0; round < ROUNDS; round += 1) {
    times.few.push(await timeLot(page, drafts.few));
    times.many.push(await timeLot(page, drafts.many));
  }
  printRow(`key in a receipt of ${LINES.many} lines (floor: ${LINES.few})`, median(times.many), median(times.few));
});
