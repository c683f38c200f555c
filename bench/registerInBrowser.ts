import type { CDPSession, Page } from '@playwright/test';

import { atRegister, timeRequest, timeTap } from './tools/atRegister';
import { median, printRow } from './tools/measure';
import { card, fillRegister, findCards, sell } from './tools/ringUp';

const TAPS = 40;
const SALES = 40;
const REFRESHED_MS = 500;

await atRegister([10, 10_000], {
  fill: fillRegister,
  ready: findCards,
  request: '/pos/transactions',
  work: async (page, devtools, products) => {
    const shop = `${products.toLocaleString('en')} products`;
    await measureTaps(page, devtools, `tap to cart, ${shop} (floor: empty frame)`);
    await measureSales(page, devtools, `sale, ${shop} (floor: its request)`);
  },
});

async function measureTaps(page: Page, devtools: CDPSession, name: string): Promise<void> {
  const times: { tap: number[]; frame: number[] } = { tap: [], frame: [] };
  for (let tap = 1; tap <= TAPS; tap += 1) {
    times.frame.push(await timeTap(page, devtools, page.getByRole('heading', { name: 'Register' }), ''));
    times.tap.push(await timeTap(page, devtools, card(page, tap % 6), `${tap} item${tap === 1 ? '' : 's'} · review`));
  }
  printRow(name, median(times.tap), median(times.frame));
  await sell(page, devtools);
}

async function measureSales(page: Page, devtools: CDPSession, name: string): Promise<void> {
  const times: { sale: number[]; request: number[] } = { sale: [], request: [] };
  for (let run = 0; run < SALES; run += 1) {
    await findCards(page);
    await card(page, 0).tap();
    times.sale.push(await sell(page, devtools));
    times.request.push(await timeRequest(page));
    // The register reads its figures again after a sale.
    await page.waitForTimeout(REFRESHED_MS);
  }
  printRow(name, median(times.sale), median(times.request));
}
