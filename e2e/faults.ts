import { expect, type Page, type Route } from '@playwright/test';

export type Befall = (route: Route) => Promise<unknown>;

/** What the app says once a write and its repetition got no answer. */
export const NO_ANSWER = 'No answer from the server';

/** For answers in the place of the server's: it has another address than the app. */
export const ANYWHERE = { 'access-control-allow-origin': '*' };

/** The server has recorded it, but the answer is lost. */
export async function loseAnswer(route: Route): Promise<void> {
  await route.fetch();
  await route.abort();
}

export function refuse(status: number): Befall {
  return (route) => route.fulfill({ status, headers: ANYWHERE, json: { message: `Refused with ${status}.` } });
}

/** The server has recorded it, but a gateway answers. */
export async function replaceAnswer(route: Route): Promise<void> {
  await route.fetch();
  await route.fulfill({ status: 502, headers: ANYWHERE, contentType: 'text/html', body: '<h1>Bad Gateway</h1>' });
}

/** The server has recorded it, but only the first half of the answer arrives. */
export async function cutAnswer(route: Route): Promise<void> {
  const text = await (await route.fetch()).text();
  await route.fulfill({ status: 200, headers: ANYWHERE, body: text.slice(0, text.length / 2) });
}

/** Faults after which a write must have happened exactly once. */
export const FAULTS: readonly { name: string; befall: Befall }[] = [
  { name: 'its answer is lost', befall: loseAnswer },
  { name: 'the connection is cut before it', befall: (route) => route.abort() },
  { name: 'the server fails', befall: refuse(500) },
];

/** Applies a fault to each of the next writes to such a path. */
export async function befallWrites(page: Page, path: RegExp, faults: readonly Befall[]): Promise<void> {
  const left = [...faults];
  await page.route(path, (route) => {
    const befall = route.request().method() === 'GET' ? undefined : left.shift();
    return befall ? befall(route) : route.fallback();
  });
}

/** Applies a fault to the next write to such a path, and to its repetition by the app. */
export async function befallNextWrite(page: Page, path: RegExp, befall: Befall): Promise<void> {
  await befallWrites(page, path, [befall, befall]);
}

/** Puts a haircut on Aling Nena's account at the register. It is recorded, but the answer is lost. */
export async function loseInvoice(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Select customer account' }).click();
  const search = page.getByPlaceholder('Search customers');
  await search.fill('nena');
  // While it is being answered, no tap counts.
  await expect(async () => {
    if (await search.isVisible()) await page.getByRole('button', { name: /^Aling Nena/ }).click({ timeout: 5000 });
    await expect(search).toBeHidden({ timeout: 2000 });
  }).toPass();
  await befallNextWrite(page, /orders\/complete$/, loseAnswer);
  await page.getByRole('button', { name: 'Create invoice · 30.00' }).click();
  await expect(page.getByText(NO_ANSWER)).toBeVisible();
}
