import type { Locator } from '@playwright/test';

import { timeWork } from './workInBrowser';

/** How long each key in a field keeps the page of a slow device at work, in milliseconds. */
export async function timeKeys(field: Locator, typed: string): Promise<number> {
  const page = field.page();
  await field.fill('');
  // What the opening has started ends first.
  await page.waitForTimeout(1500);
  await page.keyboard.type(typed.charAt(0));
  return (await timeWork(page, () => page.keyboard.type(typed, { delay: 60 }))) / typed.length;
}
