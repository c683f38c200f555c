import { expect, type Page } from '@playwright/test';

import { openPage } from './shop';

/** A new customer who owes for an order of each total, the oldest first. The result is the customer's id. */
export function sellOnCredit(page: Page, name: string, totals: number[]): Promise<string> {
  return page.evaluate(
    async ([company_name, orders]) => {
      const api = globalThis.shopApi;
      if (!api) throw new Error('The shop does not answer.');
      const { data: customer } = await api.post('/customers', { type: 'company', company_name });
      const { data: service } = await api.post('/products', {
        name: `For ${company_name}`,
        type: 'service',
        selling_price: 1,
      });
      for (const [index, unit_price] of orders.entries()) {
        const order_date = new Date(Date.now() - (orders.length - index) * 40 * 86_400_000).toISOString().slice(0, 10);
        const items = [{ product_id: service.id, quantity: 1, unit_price }];
        await api.post('/orders/complete', { customer_id: customer.id, order_date, items });
      }
      return customer.id;
    },
    [name, totals] as const,
  );
}

/** Checks what the list of payments and the dashboard say on pages that were left open. Ends on the dashboard. */
export async function expectBooks(page: Page, payments: string, owed: string): Promise<void> {
  await openPage(page, '/online/payments');
  await expect(page.getByText(payments, { exact: true })).toBeVisible();
  await openPage(page, '/online/dashboard');
  await expect(page.getByText('Outstanding A/R').locator('../../..')).toContainText(owed);
}

/** Makes requests to a path fail from now on, or once another path was asked. Call the result to stop. */
export async function breakPath(page: Page, path: string, after?: string): Promise<() => Promise<void>> {
  await page.evaluate(
    ([broken, last]) => {
      let fails = last === undefined;
      const fault = shopApi?.interceptors.request.use((request) => {
        fails ||= request.url === last;
        if (fails && request.url === broken) throw new Error('The disk is full');
        return request;
      });
      addEventListener('mend', () => shopApi?.interceptors.request.eject(fault ?? 0), { once: true });
    },
    [path, after] as const,
  );
  return () => page.evaluate(() => void dispatchEvent(new Event('mend')));
}

/** With a finger, as on a phone: the page must stay where it is. */
export async function sign(page: Page): Promise<void> {
  const pad = page.getByRole('img', { name: /^Customer signature pad/ });
  // The payment methods come late, and stand above it.
  await page.getByRole('radio', { name: 'Cash', exact: true }).waitFor();
  // Nothing is taken right behind a change above it.
  await pad.click({ trial: true });
  const before = await pad.boundingBox();
  if (!before) throw new Error('The signature pad is gone.');
  const browser = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    browser.send('Input.dispatchTouchEvent', { type, touchPoints });
  for (const left of [20, 120]) {
    const [x, y] = [before.x + left, before.y + 10];
    await touch('touchStart', { x, y });
    for (let step = 1; step <= 8; step += 1) await touch('touchMove', { x: x + 5 * step, y: y + 10 * step });
    await touch('touchEnd');
  }
  await browser.detach();
  await expect(page.getByRole('button', { name: 'Clear signature' })).toBeVisible();
  expect(await pad.boundingBox()).toEqual(before);
}
