import { execFileSync, spawn } from 'node:child_process';

import type { Page } from '@playwright/test';

import { startShop, withProfile } from '../../e2e/shop';

const PORT = '4390';

/** Measures in a new shop in Chromium. `prepare` sees the page before the app does. */
export async function inShop(
  work: (page: Page) => Promise<void>,
  prepare?: (page: Page) => Promise<unknown>,
): Promise<void> {
  execFileSync('node', ['scripts/export-journeys.mjs'], { stdio: 'ignore' });
  const server = spawn('node', ['scripts/serve.mjs', process.env.JOURNEYS_BUILD ?? 'dist-journeys', PORT]);
  await new Promise((resolve) => server.stdout.once('data', resolve));
  const options = { executablePath: process.env.CHROMIUM, baseURL: `http://localhost:${PORT}` };
  await withProfile(options, async (browser) => {
    const page = await browser.newPage();
    await prepare?.(page);
    await startShop(page);
    await work(page);
  }).finally(() => server.kill());
}
