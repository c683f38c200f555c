import { execFileSync, spawn } from 'node:child_process';

import type { CDPSession, Locator, Page } from '@playwright/test';

import { startShop, unlock, withProfile } from '../../e2e/shop';
import { slowDown, SLOWDOWN } from './slowDevice';

const PORT = '4391';
/**
 * How long a finger rests on the glass. The browser draws the touch in that time, before the cashier starts to wait.
 */
const TOUCH_MS = 70;

declare global {
  /** How long the effect of the last tap or key took to show. */
  var shown: Promise<number>;
  /** When the last sale was sent from the register, and when its answer arrived. */
  var sent: number;
  var answered: number;
}

interface RegisterWork {
  /** Opens a new shop, by default one on a device of its own. */
  start?: (page: Page) => Promise<unknown>;
  /** Runs in the page. */
  fill: (size: number) => Promise<void>;
  /** Waits until the register is ready, and only then slows the phone down. */
  ready: (page: Page) => Promise<void>;
  /** What records a sale. */
  request: string;
  work: (page: Page, devtools: CDPSession, size: number) => Promise<void>;
}

/** Measures at the register of a slow phone, in a new shop for each size. */
export async function atRegister(sizes: readonly number[], { start, fill, ready, request, work }: RegisterWork) {
  await onPhone(PORT, async (options) => {
    for (const size of sizes) {
      await withProfile(options, async (browser) => {
        const page = await browser.newPage();
        await (start ?? startShop)(page);
        await page.evaluate(fill, size);
        await page.goto('/online');
        if (!start) await unlock(page);
        await ready(page);
        await page.evaluate(watchRequest, request);
        await work(page, await slowPhone(page), size);
      });
    }
  });
}

/** Exports the app, and serves it for a browser with these options. */
export async function onPhone(
  port: string,
  work: (options: Parameters<typeof withProfile>[0]) => Promise<void>,
): Promise<void> {
  if (!process.env.JOURNEYS_BUILD) execFileSync('node', ['scripts/export-journeys.mjs'], { stdio: 'ignore' });
  const server = spawn('node', ['scripts/serve.mjs', process.env.JOURNEYS_BUILD ?? 'dist-journeys', port]);
  await new Promise((resolve) => server.stdout.once('data', resolve));
  try {
    await work({
      executablePath: process.env.CHROMIUM,
      baseURL: `http://localhost:${port}`,
      viewport: { width: 412, height: 915 },
      hasTouch: true,
    });
  } finally {
    server.kill();
  }
}

export async function slowPhone(page: Page): Promise<CDPSession> {
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN });
  // Slows down only the page, not its database.
  for (const worker of page.workers()) await worker.evaluate(slowDown, SLOWDOWN);
  return devtools;
}

/** Runs in the page. */
function watchRequest(path: string) {
  globalThis.shopApi?.interceptors.request.use((request) => {
    if (request.url === path) globalThis.sent = performance.now();
    return request;
  });
  globalThis.shopApi?.interceptors.response.use((reply) => {
    if (reply.config.url === path) globalThis.answered = performance.now();
    return reply;
  });
}

/** How long the last sale took to be answered. */
export function timeRequest(page: Page): Promise<number> {
  return page.evaluate(() => globalThis.answered - globalThis.sent);
}

/** From the moment the finger leaves the screen until a frame with this text is drawn. */
export async function timeTap(page: Page, devtools: CDPSession, target: Locator, text: string): Promise<number> {
  await target.click({ trial: true });
  await watchDrawn(page, 'touchend', text);
  const box = await target.boundingBox();
  if (!box) throw new Error('The button is gone.');
  const finger = { x: box.x + box.width / 2, y: box.y + box.height / 2 };
  await devtools.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [finger] });
  await page.waitForTimeout(TOUCH_MS);
  await devtools.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  return page.evaluate(() => globalThis.shown);
}

/** `shown` returns the time from the next such event until a frame with this text is drawn. */
export async function watchDrawn(page: Page, event: 'touchend' | 'keydown', text: string): Promise<void> {
  await page.evaluate(
    ([expected, begin]) => {
      globalThis.shown = new Promise((resolve) => {
        const watch = ({ timeStamp }: Event) => {
          // Only what has changed is searched, because this work counts as the app's.
          const look = (changed: { target: Node }[]) => {
            if (!changed.some(({ target: place }) => (place.parentElement ?? place).textContent?.includes(expected)))
              return;
            changes.disconnect();
            requestAnimationFrame(() => {
              // The message arrives when the frame is done.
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
        addEventListener(begin, watch, { capture: true, once: true });
      });
    },
    [text, event] as const,
  );
}
