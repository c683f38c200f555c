import { execFileSync, spawn } from 'node:child_process';

import type { Page } from '@playwright/test';

import { startShop, unlock, withProfile } from '../e2e/shop';
import { median, printRow } from './measure';

const PORT = '4391';
/** A cheap phone has about a quarter of this machine's speed. */
const SLOWDOWN = 4;
const TAPS = 40;
const SALES = 40;
const PAYMENT = { payment_method_id: 'pm_cash', amount: 10 };

declare global {
  /** How long the last tap took to show. */
  var shown: Promise<number>;
}

execFileSync('node', ['scripts/export-journeys.mjs'], { stdio: 'ignore' });
const server = spawn('node', ['scripts/serve.mjs', process.env.JOURNEYS_BUILD ?? 'dist-journeys', PORT]);
await new Promise((resolve) => server.stdout.once('data', resolve));
const options = {
  executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium',
  baseURL: `http://localhost:${PORT}`,
  viewport: { width: 412, height: 915 },
  hasTouch: true,
};
try {
  for (const products of [10, 10_000]) {
    await withProfile(options, async (browser) => {
      const page = await browser.newPage();
      await startShop(page);
      const sale = await page.evaluate(fillShop, products);
      await page.goto('/online');
      await unlock(page);
      // The same ten cards in both shops.
      await page.getByPlaceholder('Search or scan barcode').fill('Product 0000');
      await card(page, 9).waitFor();
      const devtools = await browser.newCDPSession(page);
      await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN });

      const shop = `${products.toLocaleString('en')} products`;
      await measureTaps(page, `tap to cart, ${shop} (floor: empty frame)`);
      await measureSales(page, { ...sale, payments: [PAYMENT] }, `sale, ${shop} (floor: its request)`);
    });
  }
} finally {
  server.kill();
}

async function measureTaps(page: Page, name: string): Promise<void> {
  const times: { tap: number[]; frame: number[] } = { tap: [], frame: [] };
  for (let tap = 1; tap <= TAPS; tap += 1) {
    times.frame.push(await timeTap(page, page.getByRole('heading', { name: 'Register' }), ''));
    times.tap.push(await timeTap(page, card(page, tap % 6), `${tap} item${tap === 1 ? '' : 's'} · review`));
  }
  printRow(name, median(times.tap), median(times.frame));
  await sell(page);
}

async function measureSales(page: Page, sale: object, name: string): Promise<void> {
  const times: { sale: number[]; request: number[] } = { sale: [], request: [] };
  for (let run = 0; run < SALES; run += 1) {
    times.request.push(
      await page.evaluate(async (body) => {
        const start = performance.now();
        await globalThis.shopApi?.post('/pos/transactions', body);
        return performance.now() - start;
      }, sale),
    );
    await card(page, 0).tap();
    times.sale.push(await sell(page));
  }
  printRow(name, median(times.sale), median(times.request));
}

/** Takes the money for what is in the cart, and answers how long the cashier waited for it to be recorded. */
async function sell(page: Page): Promise<number> {
  await page.getByRole('button', { name: 'Charge', exact: true }).tap();
  const time = await timeTap(page, page.getByRole('button', { name: /^Complete sale/ }), 'Sale complete');
  await page.getByRole('button', { name: 'Next sale' }).tap();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  return time;
}

function card(page: Page, number: number) {
  return page.getByRole('button', { name: `Product 0000${number}` });
}

/** From the moment the finger leaves the screen until a frame with this text is drawn. */
async function timeTap(page: Page, target: ReturnType<typeof card>, text: string): Promise<number> {
  await target.click({ trial: true });
  await page.evaluate((expected) => {
    globalThis.shown = new Promise((resolve) => {
      const watch = ({ timeStamp }: Event) => {
        const nextFrame = () =>
          requestAnimationFrame(() => {
            // The message comes when the frame is done.
            const { port1, port2 } = new MessageChannel();
            port1.addEventListener('message', () => {
              const time = performance.now() - timeStamp;
              if (document.body.textContent.includes(expected)) resolve(time);
              else nextFrame();
            });
            port1.start();
            port2.postMessage(null);
          });
        nextFrame();
      };
      addEventListener('touchend', watch, { capture: true, once: true });
    });
  }, text);
  await target.tap();
  return page.evaluate(() => globalThis.shown);
}

/** Runs in the page. The result is a sale of one piece, without its payment. */
async function fillShop(count: number) {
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
  const shift = await api.post('/pos/sessions/open', { terminal_id: 'local-terminal', opening_cash: 0 });
  const { id: session } = shift.data.data ?? shift.data;
  return { session_id: session, items: [{ product_id: items[0].product_id, quantity: 1, unit_price: 10 }] };
}
