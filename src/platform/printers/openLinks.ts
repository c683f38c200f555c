/** How long a printer may keep the app from starting again, in milliseconds. */
const CLOSING_MS = 1000;

/** How to close each link to a printer that may be open, by its address. */
export const openLinks = new Map<string, () => Promise<void>>();

/** Before the app starts again: afterwards it would know nothing of its links, and a printer takes only one. */
export async function closeLinks(): Promise<void> {
  const closing = Promise.allSettled(Array.from(openLinks.values(), (close) => close()));
  await Promise.race([closing, new Promise((resolve) => setTimeout(resolve, CLOSING_MS))]);
}
