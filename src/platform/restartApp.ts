import { reloadAppAsync } from 'expo';

import { openLinks } from './openLinks';

/** How long a printer may keep the app from starting, in milliseconds. */
const CLOSING_MS = 1000;

/** Starts the app from its beginning, with nothing left in memory. */
export async function restartApp(): Promise<void> {
  // Afterwards, the app would know nothing of its links, and a printer takes only one.
  const closing = Promise.allSettled(Array.from(openLinks.values(), (close) => close()));
  await Promise.race([closing, new Promise((resolve) => setTimeout(resolve, CLOSING_MS))]);
  await reloadAppAsync();
}
