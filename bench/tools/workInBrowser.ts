import type { CDPSession, Page } from '@playwright/test';

import { SLOWDOWN } from './slowDevice';

/** How many milliseconds something keeps the page of a slow device busy. */
export async function timeWork(page: Page, work: () => Promise<unknown>): Promise<number> {
  const device = await page.context().newCDPSession(page);
  await device.send('Performance.enable');
  await device.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN });
  const before = await workOf(device);
  await work();
  const time = (await workOf(device)) - before;
  await device.send('Emulation.setCPUThrottlingRate', { rate: 1 });
  await device.detach();
  return time;
}

async function workOf(device: CDPSession): Promise<number> {
  const { metrics } = await device.send('Performance.getMetrics');
  return 1000 * (metrics.find(({ name }) => name === 'TaskDuration')?.value ?? 0);
}
