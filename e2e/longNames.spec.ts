import { expect, type Page } from '@playwright/test';

import { findCut } from './findCut';
import { button, openPage, startShop, test } from './shop';

const STRENGTHS = ['375 mg', '625 mg'];

test('two medicines that differ only in their strength are told apart wherever one is sold, ordered or received', async ({
  page,
  viewport,
}) => {
  const phone = (viewport?.width ?? 0) < 768;
  await page.setViewportSize(phone ? { width: 360, height: 740 } : { width: 1024, height: 768 });
  await startShop(page);
  await page.evaluate(async (strengths) => {
    const api = shopApi!;
    const items = [];
    for (const strength of strengths) {
      const name = `Amoxicillin + Clavulanic Acid ${strength}`;
      const { data } = await api.post('/products', { name, selling_price: 20, track_batches: true });
      const lot = { product_id: data.id, quantity: 5, unit_cost: 9, expiry_date: '2098-12-31' };
      items.push({ ...lot, lot_number: 'L-1' }, { ...lot, lot_number: 'L-2' });
    }
    const { data: receipt } = await api.post('/inventory/goods-receipts', { received_date: '2026-03-01', items });
    await api.post(`/inventory/goods-receipts/${receipt.data.id}/confirm`);
    await api.post('/pos/sessions/open', { terminal_id: 'local-terminal', opening_cash: 0 });
  }, STRENGTHS);

  await openPage(page, '/online');
  await expectWholeNames(page, STRENGTHS);
  await button(page, /^Amoxicillin.*625 mg/).click();
  await expectWholeNames(page.getByRole('dialog'), ['625 mg']);
  await page.keyboard.press('Escape');

  await openPage(page, '/online/receiving');
  await button(page, /^Open GR-/).click();
  await expectWholeNames(page.getByRole('main', { name: 'GR-000001' }), STRENGTHS);

  await openPage(page, '/online/order-new');
  if (phone) await button(page, 'Add item').click();
  await page.getByRole('textbox', { name: /^Search products/ }).fill('amox');
  await expectWholeNames(page, STRENGTHS);
  await page
    .getByRole('button', { name: /^Amoxicillin.*625 mg/ })
    .last()
    .click();
  await expect(page.getByText('Amoxicillin + Clavulanic Acid 625 mg added')).toBeVisible();
});

/** Phones upright and on their side, and tablets whose menu leaves little room. */
const WINDOWS = {
  phone: [
    { width: 360, height: 740 },
    { width: 915, height: 412 },
  ],
  tablet: [
    { width: 768, height: 600 },
    { width: 900, height: 600 },
    { width: 1100, height: 700 },
  ],
};

test('amounts of millions, dates and buttons stay whole in small windows', async ({ page, viewport }) => {
  test.slow();
  const { poll } = expect.configure({ soft: true });
  const windows = WINDOWS[(viewport?.width ?? 0) < 768 ? 'phone' : 'tablet'];
  await startShop(page);
  await page.evaluate(async () => {
    const api = shopApi!;
    const { data: levels } = await api.get('/price-levels');
    const price_levels = levels.data.map(({ id }: { id: string }) => ({ price_level_id: id, price: 1_150_000.25 }));
    const machine = { name: 'Ultrasound machine', selling_price: 1_250_000.5, track_batches: true, price_levels };
    const { data: sold } = await api.post('/products', machine);
    const lot = { product_id: sold.id, quantity: 40, unit_cost: 900_000, lot_number: 'L-1', expiry_date: '2098-12-31' };
    const delivery = { received_date: '2026-03-01', items: [lot] };
    const { data: receipt } = await api.post('/inventory/goods-receipts', delivery);
    await api.post(`/inventory/goods-receipts/${receipt.data.id}/confirm`);
    const clinic = { type: 'company', company_name: 'San Isidro General Hospital', credit_limit: 90_000_000 };
    const { data: customer } = await api.post('/customers', clinic);
    const discount = { discount_type: 'fixed_amount', discount_value: 50_000, discount_amount: 50_000 };
    const items = [{ product_id: sold.id, quantity: 12, unit_price: 1_250_000.5, ...discount }];
    await api.post('/orders/complete', { customer_id: customer.id, items });
  });
  const expectWhole = async (where: string) => {
    for (const size of windows) {
      await page.setViewportSize(size);
      await poll(() => page.evaluate(findCut), `${where}, ${size.width} wide`).toEqual([]);
    }
  };

  for (const path of ['/online/products/price-list', '/online/receiving', '/online/orders']) {
    await openPage(page, path);
    await expect(page.getByText(/^1 (product|receipt|order)$/)).toBeVisible();
    await expectWhole(path);
  }
  await button(page, /^Open San Isidro/).click();
  await expect(page.getByRole('main', { name: 'SO-000001' })).toContainText('₱14,950,006.00 due');
  await expectWhole('an order');

  await openPage(page, '/online/order-new');
  await page.getByRole('textbox', { name: 'Search products to add' }).fill('ultra');
  await page
    .getByRole('button', { name: /^Ultrasound/ })
    .last()
    .click();
  await page.getByRole('textbox', { name: 'Quantity of Ultrasound machine' }).fill('12');
  const parts = {
    'the total': page.getByText('₱15,000,006.00', { exact: true }).last(),
    'the main button': button(page, 'Create order'),
    'the end of the line': button(page, 'Remove Ultrasound machine'),
  };
  for (const size of windows) {
    await page.setViewportSize(size);
    for (const [name, part] of Object.entries(parts)) {
      await poll(() => part.evaluate(isInSight), `${name}, ${size.width} wide`).toBe(true);
    }
  }
});

test('a sale of a million on account stays whole on a phone with larger letters', async ({ page, viewport }) => {
  test.skip((viewport?.width ?? 0) >= 768, 'The letters of a tablet leave more room.');
  const { poll } = expect.configure({ soft: true });
  const expectWhole = (where: string) => poll(() => page.evaluate(findCut), where).toEqual([]);
  await page.setViewportSize({ width: 360, height: 740 });
  await page.addInitScript(() => {
    globalThis.letterScale = 1.3;
  });
  await startShop(page);
  await page.evaluate(async () => {
    const api = shopApi!;
    await api.post('/products', { name: 'Ultrasound machine', selling_price: 1_250_000.5, is_trackable: false });
    await api.post('/customers', { type: 'company', company_name: 'San Isidro Hospital', credit_limit: 90_000_000 });
    await api.post('/pos/sessions/open', { terminal_id: 'local-terminal', opening_cash: 0 });
  });

  await openPage(page, '/online');
  await button(page, /^Ultrasound/).click();
  await button(page, /^Review sale/).click();
  await button(page, 'Browse customers').click();
  await button(page, /^San Isidro/).click();
  await expectWhole('the cart');
  await button(page, /^Complete order/).click();
  await expect(page.getByText('Credit left', { exact: true })).toBeVisible();
  await expectWhole('the payment');
  await button(page, /^Complete order/)
    .last()
    .click();
  await button(page, 'Next sale').click();

  await openPage(page, '/online/customers');
  await button(page, /^Open San Isidro/).click();
  for (const tab of ['Sales', 'Credit & AR']) {
    await page.getByRole('tab', { name: tab, exact: true }).click();
    await expect(page.getByText('₱1,250,000.50').last()).toBeVisible();
    await expectWhole(tab);
  }
});

test('words and buttons stay whole on the smallest phone with the largest letters', async ({ page, viewport }) => {
  test.skip((viewport?.width ?? 0) >= 768, 'A tablet is wider.');
  await page.setViewportSize({ width: 320, height: 640 });
  await page.addInitScript(() => {
    globalThis.letterScale = 2;
  });
  await startShop(page);
  await expect(button(page, 'New Customer')).toBeVisible();
  expect.soft(await page.evaluate(findCut), 'the dashboard').toEqual([]);
  await page.evaluate(async () => {
    const api = shopApi!;
    const { data: sold } = await api.post('/products', { name: 'Soap', selling_price: 20, is_trackable: false });
    const { data: customer } = await api.post('/customers', { type: 'company', company_name: 'San Isidro Hospital' });
    const items = [{ product_id: sold.id, quantity: 1, unit_price: 20 }];
    await api.post('/orders/complete', { customer_id: customer.id, items });
  });
  await openPage(page, '/online/orders');
  await button(page, /^Open San Isidro/).click();
  await expect(page.getByText('Confirmed', { exact: true }).last()).toBeVisible();
  expect.soft(await page.evaluate(findCut), 'an order').toEqual([]);
  await openPage(page, '/online/customers');
  await button(page, /^Open San Isidro/).click();
  await expect(button(page, 'Collect Payment')).toBeVisible();
  const remove = await button(page, 'Delete customer').boundingBox();
  expect((remove?.x ?? 320) + (remove?.width ?? 0)).toBeLessThanOrEqual(320);
});

test('the rows of a list keep their height when a small phone is turned', async ({ page, viewport }) => {
  test.skip((viewport?.width ?? 0) >= 768, 'A tablet is wider.');
  await page.setViewportSize({ width: 320, height: 640 });
  await page.addInitScript(() => {
    globalThis.letterScale = 1.3;
  });
  await page.goto('/?gallery=pickers');
  await button(page, /^Product: /).click();
  const row = (number: number) => page.getByRole('dialog').getByRole('button', { name: `Product ${number}` });
  // While the sheet still moves, heights are a fraction off.
  const heightOf = async (number: number) => Math.round((await row(number).boundingBox())?.height ?? 0);
  const height = await heightOf(42);
  await page.setViewportSize({ width: 640, height: 320 });
  await row(40).hover();
  await page.mouse.wheel(0, 1500);
  await expect(row(55)).toBeVisible();
  expect(await heightOf(55)).toBe(height);
});

test("a drawer is counted in half of a phone's screen with larger letters", async ({ page, viewport }) => {
  test.skip((viewport?.width ?? 0) >= 768, 'Half of a tablet is larger.');
  await page.setViewportSize({ width: 360, height: 320 });
  await page.addInitScript(() => {
    globalThis.letterScale = 1.3;
  });
  await startShop(page);
  await page.evaluate(() => shopApi!.post('/pos/sessions/open', { terminal_id: 'local-terminal', opening_cash: 0 }));
  await openPage(page, '/online');
  await button(page, 'Maria Santos menu').click();
  await button(page, 'End shift').click();
  const count = page.getByLabel('Counted cash');
  await count.fill('0');
  await count.scrollIntoViewIfNeeded();
  await expect(count).toBeInViewport({ ratio: 1 });
  await button(page, /^Close shift/).click();
  await expect(page.getByText('Shift closed').first()).toBeVisible();
});

/** Neither beyond the sides of the window, nor below something else. */
function isInSight(part: Element): boolean {
  if (part.getBoundingClientRect().right > innerWidth) return false;
  part.scrollIntoView({ block: 'center' });
  const { left, right, top, bottom } = part.getBoundingClientRect();
  return [left + 2, right - 2].every((x) => {
    const hit = document.elementFromPoint(x, (top + bottom) / 2);
    return part.contains(hit) || hit?.contains(part) === true;
  });
}

async function expectWholeNames(place: Pick<Page, 'getByText'>, strengths: readonly string[]): Promise<void> {
  for (const strength of strengths) {
    const name = place.getByText(`Amoxicillin + Clavulanic Acid ${strength}`, { exact: true }).last();
    // The letters may still be loading.
    await expect.poll(() => name.evaluate(isWhole), strength).toBe(true);
  }
}

/** Neither cut off, nor squeezed into a column that is narrower than a word. */
function isWhole({ scrollHeight, clientHeight, scrollWidth, clientWidth }: Element): boolean {
  return scrollHeight <= clientHeight + 3 && scrollWidth <= clientWidth + 1 && clientWidth > 70;
}
