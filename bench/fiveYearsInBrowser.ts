import type { CDPSession, Page } from '@playwright/test';

import { openPage, unlock } from '../e2e/shop';
import { onPhone, slowPhone } from './tools/atRegister';
import { withFiveYears } from './tools/fiveYears';
import { median, printRow } from './tools/measure';
import { card, findCards, sell } from './tools/ringUp';

const ROUNDS = 3;
/** It reads nothing by itself. */
const EMPTY_PAGE = '/online/hub/manage';

/** Sales are also measured beside the first page, and beside what people read after a first look at the others. */
const CLOSER = {
  'the dashboard': ['/dashboard'],
  'a customer’s distribution': ['/distribution/by-customer/CUSTOMER?per_page=20'],
  'search of distribution that finds much': ['/distribution/records?search=99'],
  'search of returns': ['/returns?search=99'],
  'all sales among the movements': ['/inventory/movements?type=sale'],
  'categories of distribution': ['/distribution/categories'],
  'report of customers': ['/reports/customers/balances/summary', '/reports/customers/balances'],
  'report of aging': ['/reports/aging/summary', '/reports/aging/by-customer', '/reports/aging/invoices'],
  'search in the header': ['/search?q=zzzz'],
  'search among all sales': ['/pos/transactions?search=99'],
  'search in the history': ['/reports/sales/transactions?search=99'],
  'report of all sales': [
    '/reports/sales?from=2020-01-01&to=2030-12-31',
    '/reports/sales/payment-methods?from=2020-01-01&to=2030-12-31',
  ],
};

/** `PAGES=payments,aging npm run bench -- fiveYearsInBrowser` measures only what has one of these words in its name. */
const WANTED = process.env.PAGES?.split(',') ?? [''];
const isWanted = (name: string) => WANTED.some((word) => name.includes(word));

interface Load {
  name: string;
  requests: readonly string[];
}

/**
 * How long each page of the menu takes, and then a sale while what that page reads is still on its way. Somebody who
 * looks something up and goes back to the register is that quick.
 */
await onPhone('4392', (options) =>
  withFiveYears(options, async (browser) => {
    const page = await browser.newPage();
    await page.goto(EMPTY_PAGE);
    await unlock(page);
    const devtools = await slowPhone(page);
    await page.evaluate(watchRequests);
    await open(page, EMPTY_PAGE);

    const loads: Load[] = [];
    const pages = await page.evaluate(() => Object.keys(globalThis.shopPages ?? {}));
    for (const path of pages.filter(isWanted)) {
      const floor = await open(page, EMPTY_PAGE);
      const { time, requests } = await open(page, path);
      printRow(`${path} (floor: an empty page)`, time, floor.time);
      if (requests.length > 0) loads.push({ name: path, requests });
    }

    const customer = await page.evaluate(async () => (await shopApi?.get('/customers'))?.data.data[0].id);
    for (const [name, urls] of Object.entries(CLOSER)) {
      if (isWanted(name)) loads.push({ name, requests: urls.map((url) => url.replace('CUSTOMER', customer)) });
    }
    await openPage(page, '/online');
    for (const { name, requests } of loads) {
      const times: { alone: number[]; beside: number[]; reading: number[] } = { alone: [], beside: [], reading: [] };
      for (let round = 0; round < ROUNDS; round += 1) {
        times.alone.push(await sellOne(page, devtools));
        times.beside.push(await sellOne(page, devtools, requests));
        times.reading.push(await page.evaluate(() => globalThis.reading));
      }
      printRow(`sale beside ${name} (floor: alone)`, median(times.beside), median(times.alone));
      console.log(`  which was read for ${median(times.reading).toFixed(0)} ms`);
    }
  }),
);

declare global {
  /** The paths of all requests that read something, and how many have no answer yet. */
  var asked: string[];
  var unanswered: number;
  /** Ends with the requests that were sent again, and tells how long they took. */
  var reading: Promise<number>;
}

/** Runs in the page. */
function watchRequests() {
  globalThis.asked = [];
  globalThis.unanswered = 0;
  globalThis.shopApi?.interceptors.request.use((request) => {
    globalThis.unanswered += 1;
    if (request.method === 'get') globalThis.asked.push(globalThis.shopApi?.getUri(request) ?? '');
    return request;
  });
  globalThis.shopApi?.interceptors.response.use(
    (reply) => {
      globalThis.unanswered -= 1;
      return reply;
    },
    (error: unknown) => {
      globalThis.unanswered -= 1;
      throw error;
    },
  );
}

/** Tells what a page reads, and how long it takes until all of that is drawn. */
async function open(page: Page, path: string): Promise<{ time: number; requests: string[] }> {
  const start = await page.evaluate(() => {
    globalThis.asked = [];
    return performance.now();
  });
  await openPage(page, path);
  return page.evaluate(async (began) => {
    let drawn = 0;
    // Some only ask for more once they have an answer.
    for (let quiet = 0; quiet < 30; quiet += 1) {
      await new Promise(requestAnimationFrame);
      if (globalThis.unanswered > 0) quiet = 0;
      if (quiet === 1) drawn = performance.now();
    }
    return { time: drawn - began, requests: [...new Set(globalThis.asked)] };
  }, start);
}

async function sellOne(page: Page, devtools: CDPSession, meanwhile: readonly string[] = []): Promise<number> {
  await findCards(page);
  await card(page, 9).tap();
  return sell(page, devtools, () =>
    page.evaluate((urls) => {
      const start = performance.now();
      const answers = urls.map((url) => (async () => globalThis.shopApi?.get(url).catch(() => {}))());
      globalThis.reading = Promise.all(answers).then(() => performance.now() - start);
    }, meanwhile),
  );
}
