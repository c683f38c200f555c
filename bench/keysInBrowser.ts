import type { CDPSession, Locator } from '@playwright/test';

/** How long each key in a field keeps the page of a slow device at work, in milliseconds. */
export async function timeKeys(field: Locator, typed: string): Promise<number> {
  const page = field.page();
  const device = await page.context().newCDPSession(page);
  await device.send('Performance.enable');
  await field.fill('');
  // What the opening has started ends first.
  await page.waitForTimeout(1500);
  await device.send('Emulation.setCPUThrottlingRate', { rate: 4 });
  await page.keyboard.type(typed.charAt(0));
  const before = await workOf(device);
  await page.keyboard.type(typed, { delay: 60 });
  const time = ((await workOf(device)) - before) / typed.length;
  await device.send('Emulation.setCPUThrottlingRate', { rate: 1 });
  await device.detach();
  return time;
}

async function workOf(device: CDPSession): Promise<number> {
  const { metrics } = await device.send('Performance.getMetrics');
  return 1000 * (metrics.find(({ name }) => name === 'TaskDuration')?.value ?? 0);
}
