import type { Page, Route } from '@playwright/test';

type Befall = (route: Route) => Promise<unknown>;

/** The server has recorded it, but the answer is lost. */
export async function loseAnswer(route: Route): Promise<void> {
  await route.fetch();
  await route.abort();
}

export function refuse(status: number): Befall {
  const headers = { 'access-control-allow-origin': '*' };
  return (route) => route.fulfill({ status, headers, json: { message: `Refused with ${status}.` } });
}

/** Faults after which a write must have happened exactly once. */
export const FAULTS: readonly { name: string; befall: Befall }[] = [
  { name: 'its answer is lost', befall: loseAnswer },
  { name: 'the connection is cut before it', befall: (route) => route.abort() },
  { name: 'the server fails', befall: refuse(500) },
];

/** Applies a fault to the next POST to such a path. */
export async function befallNextPost(page: Page, path: RegExp, befall: Befall): Promise<void> {
  let hasBefallen = false;
  await page.route(path, async (route) => {
    if (hasBefallen || route.request().method() !== 'POST') return route.fallback();
    hasBefallen = true;
    return befall(route);
  });
}
