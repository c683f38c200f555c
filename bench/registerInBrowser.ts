import { execFileSync, spawn } from 'node:child_process';

import type { CDPSession, Page } from '@playwright/test';

import { startShop, unlock, withProfile } from '../e2e/shop';
import { median, printRow } from './measure';
import { slowDown, SLOWDOWN } from './slowDevice';

const PORT = '4391';
const TAPS = 40;
const SALES = 40;
/** How long a finger rests on the glass. Its landing is drawn in that time, before the cashier begins to wait. */
const TOUCH_MS = 70;
const REFRESHED_MS = 500;

declare global {
  /** How long the last tap took to show. */
  var shown: Promise<number>;
  /** When the last sale left the register, and when its answer came. */
  var sent: number;
  var answered: number;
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
      await page.evaluate(fillShop, products);
      await page.goto('/online');
      await unlock(page);
      await findCards(page);
      await page.evaluate(watchSales);
      const devtools = await browser.newCDPSession(page);
      await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN });
      // That slows the page alone, not its database.
      for (const worker of page.workers()) await worker.evaluate(slowDown, SLOWDOWN);

      const shop = `${products.toLocaleString('en')} products`;
      await measureTaps(page, devtools, `tap to cart, ${shop} (floor: empty frame)`);
      await measureSales(page, devtools, `sale, ${shop} (floor: its request)`);
    });
  }
} finally {
  server.kill();
}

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
    times.request.push(await page.evaluate(() => globalThis.answered - globalThis.sent));
    // The register reads its figures again after a sale.
    await page.waitForTimeout(REFRESHED_MS);
  }
  printRow(name, median(times.sale), median(times.request));
}

/** Takes the money for what is in the cart, and answers how long the cashier waited for it to be recorded. */
async function sell(page: Page, devtools: CDPSession): Promise<number> {
  await page.getByRole('button', { name: 'Charge', exact: true }).tap();
  const time = await timeTap(page, devtools, page.getByRole('button', { name: /^Complete sale/ }), 'Sale complete');
  await page.getByRole('button', { name: 'Next sale' }).tap();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  return time;
}

/** The same ten in both shops. The register looks for nothing when a sale begins. */
async function findCards(page: Page): Promise<void> {
  await page.getByPlaceholder('Search or scan barcode').fill('Product 0000');
  await card(page, 9).waitFor();
}

function card(page: Page, number: number) {
  return page.getByRole('button', { name: `Product 0000${number}` });
}

/** From the moment the finger leaves the screen until a frame with this text is drawn. */
async function timeTap(
  page: Page,
  devtools: CDPSession,
  target: ReturnType<typeof card>,
  text: string,
): Promise<number> {
  await target.click({ trial: true });
  await page.evaluate((expected) => {
    globalThis.shown = new Promise((resolve) => {
      const watch = ({ timeStamp }: Event) => {
        // Only what has changed is searched: this work counts as the app's.
        const look = (changed: { target: Node }[]) => {
          if (!changed.some(({ target: place }) => (place.parentElement ?? place).textContent?.includes(expected)))
            return;
          changes.disconnect();
          requestAnimationFrame(() => {
            // The message comes when the frame is done.
            const { port1, port2 } = new MessageChannel();
            port1.addEventListener('message', () => resolve(performance.now() - timeStamp));
            port1.start();
            port2.postMessage(null);
          });
        };
        const changes = new MutationObserver(look);
        changes.observe(document.body, { subtree: true, childList: true, characterData: true });
        if (expected === '') look([{ target: document.body }]);
      };
      addEventListener('touchend', watch, { capture: true, once: true });
    });
  }, text);
  const box = await target.boundingBox();
  if (!box) throw new Error('The button is gone.');
  const finger = { x: box.x + box.width / 2, y: box.y + box.height / 2 };
  await devtools.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [finger] });
  await page.waitForTimeout(TOUCH_MS);
  await devtools.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  return page.evaluate(() => globalThis.shown);
}

/** Runs in the page. */
function watchSales() {
  globalThis.shopApi?.interceptors.request.use((request) => {
    if (request.url === '/pos/transactions') globalThis.sent = performance.now();
    return request;
  });
  globalThis.shopApi?.interceptors.response.use((reply) => {
    if (reply.config.url === '/pos/transactions') globalThis.answered = performance.now();
    return reply;
  });
}

/** Runs in the page. */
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
  await api.post('/pos/sessions/open', { terminal_id: 'local-terminal', opening_cash: 0 });
}
