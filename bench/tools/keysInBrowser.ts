import type { Locator } from '@playwright/test';

import { timeWork } from './workInBrowser';

/** How many milliseconds each key in a field keeps the page of a slow device busy. */
export async function timeKeys(field: Locator, typed: string): Promise<number> {
  const page = field.page();
  await field.fill('');
  // Waits until everything that the opening has started is done.
  await page.waitForTimeout(1500);
  await page.keyboard.type(typed.charAt(0));
  return (await timeWork(page, () => page.keyboard.type(typed, { delay: 60 }))) / typed.length;
}
