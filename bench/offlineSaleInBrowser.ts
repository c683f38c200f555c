/*
 * Compares a sale made without a connection, in a shop that works with a server, with the same
 * sale in local mode as the floor. Both runs use the same register, filled alike, and collect
 * their times in two lists whose medians are printed at the end.
 */
import { spawn } from 'node:child_process';

import type { CDPSession, Page } from '@playwright/test';

import { startOnline } from '../e2e/online';
import { atRegister } from './tools/atRegister';
import { median, printRow } from './tools/measure';
import { card, fillRegister, findCards, sell } from './tools/ringUp';

const SALES = 40;
const REFRESHED_MS = 500;

const register = { fill: fillRegister, ready: findCards, request: '/pos/transactions' };
const local: number[] = [];
const offline: number[] = [];

await atRegister([10], { ...register, work: (page, devtools) => measureSales(page, devtools, local) });

const server = spawn('node', ['scripts/server.mjs'], {
  env: { ...process.env, PORT: process.env.JOURNEYS_SERVER_PORT ?? '8000' },
});
// Goes on with the first output of the server, since the register can't be started online before
// it runs.
await new Promise((resolve) => server.stdout.once('data', resolve));
try {
  await atRegister([10], {
    ...register,
    start: startOnline,
    work: async (page, devtools) => {
      await page.context().setOffline(true);
      // Until the page has noticed the lost connection, a sale could still take the way of an
      // online one.
      await page.getByText('Offline', { exact: true }).waitFor();
      await measureSales(page, devtools, offline);
    },
  });
} finally {
  // Also after a failure, because a running child process would keep this one from ending.
  server.kill();
}
printRow('offline sale (floor: the same in local mode)', median(offline), median(local));

async function measureSales(page: Page, devtools: CDPSession, times: number[]): Promise<void> {
  for (let run = 0; run < SALES; run += 1) {
    await findCards(page);
    await card(page, 0).tap();
    times.push(await sell(page, devtools));
    // The register reads its figures again after a sale.
    await page.waitForTimeout(REFRESHED_MS);
  }
}
