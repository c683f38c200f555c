import { readFile } from 'node:fs/promises';

import { expect, type Page } from '@playwright/test';

import { button, startShop, test, unlock } from './shop';
import { sellLot } from './soldLot';

/** Sells a bottle at the register. The result says how it went. */
function sellOne(page: Page, product: string): Promise<string> {
  return page.evaluate(async (id) => {
    const api = globalThis.shopApi!;
    const { data: shifts } = await api.get('/pos/sessions', { params: { status: 'open' } });
    const sale = {
      session_id: shifts.data[0].id,
      items: [{ product_id: id, quantity: 1, unit_price: 50 }],
      payments: [{ payment_method_id: 'pm_cash', amount: 50 }],
    };
    return api.post('/pos/transactions', sale).then(
      () => 'sold',
      (error: { response: { data: { message: string } } }) => error.response.data.message,
    );
  }, product);
}

test('a lot is found by its number and recalled, and everybody who received it is named', async ({ page }) => {
  await startShop(page);
  const { product } = await sellLot(page, { others: 1 });
  await page.goto('/online/distribution');
  await unlock(page);
  await page.getByRole('textbox', { name: 'Product, lot, recipient, ref no' }).fill('l-1');
  await expect(page.getByText('“l-1”')).toBeVisible();
  await expect(page.getByText('5 records')).toBeVisible();
  await page.getByRole('button', { name: 'Open Syrup <60 ml> & spoon' }).first().click();
  await expect(page.getByText('Active · 80 pc on hand')).toBeVisible();
  await expect(page.getByText('20% of received stock is out · 6 pc returned')).toBeVisible();

  await page.getByRole('button', { name: 'Mark as recalled' }).click();
  const reason = page.getByLabel('Recall reason');
  const confirm = page.getByRole('button', { name: 'Confirm recall' });
  await reason.fill('   Glass   ');
  await expect(page.getByText('5 / 10 characters minimum')).toBeVisible();
  await expect(confirm).toBeDisabled();
  await page.getByRole('dialog').getByRole('button', { name: 'Close' }).click();
  await expect(reason).toHaveCount(0);
  await page.getByRole('button', { name: 'Mark as recalled' }).click();
  await expect(reason).toHaveValue('   Glass   ');
  await reason.fill('Glass found in two bottles');
  await confirm.dblclick();
  await expect(page.getByText('Batch marked as recalled')).toBeVisible();
  await expect(page.getByText(/^Recalled \d\d\/\d\d\/\d{4} — 3 recipients to notify$/)).toBeVisible();
  await expect(page.getByRole('button', { name: 'Mark as recalled' })).toHaveCount(0);

  await page.getByRole('button', { name: 'Open call list' }).click();
  const callList = page.getByText(/^(Botika <Ana> & Co|Aling Peña|Walk-in customer)$/);
  await expect(callList).toHaveText(['Botika <Ana> & Co', 'Aling Peña', 'Walk-in customer']);
  await expect(page.getByText('0917 123 4567')).toBeVisible();

  const download = page.waitForEvent('download');
  await page.getByRole('button', { name: 'Export CSV' }).click();
  const file = await download;
  expect(file.suggestedFilename()).toMatch(/^distribution-L-1-\d{4}-\d\d-\d\d\.csv$/);
  const [head, ...lines] = (await readFile(await file.path(), 'utf8')).split('\n');
  expect(head).toMatch(/^\uFEFFDate,Product,Lot,/);
  const cells = lines.map((line) => line.split(','));
  expect(cells.map((line) => [line[7], line[4], line[9]])).toEqual([
    ['Aling Peña', '5', 'Yes'],
    ['Aling Peña', '-2', 'Yes'],
    ['Botika <Ana> & Co', '20', 'Yes'],
    ['Botika <Ana> & Co', '-4', 'Yes'],
    ['Walk-in customer', '1', 'Yes'],
  ]);

  await page.getByRole('button', { name: 'Print FDA report' }).click();
  const printed = page.frameLocator('iframe[title="Printed document"]').locator('tbody tr');
  // The total and the line that says who printed it come last.
  await expect(printed).toHaveCount(7);
  for (const [index, [recipient = '', quantity = '']] of cells.map((line) => [line[7], line[4]]).entries()) {
    await expect(printed.nth(index).locator('td').nth(2)).toHaveText(recipient);
    await expect(printed.nth(index).locator('td').nth(5)).toHaveText(quantity.replace('-', '−'));
  }

  expect(await sellOne(page, product)).toMatch(/stock/i);
  await page.getByRole('button', { name: /^Back/ }).click();
  await expect(page.getByText('RECALLED').first()).toBeVisible();
});

test('the chosen lot is the one that is sold, and a recalled one is changed in the cart', async ({
  page,
  viewport,
}) => {
  const phone = (viewport?.width ?? 0) < 900;
  await startShop(page);
  const { lot: late, product } = await sellLot(page);
  const soon = await page.evaluate(async (id) => {
    const api = globalThis.shopApi!;
    const bottles = { product_id: id, quantity: 5, unit_cost: 40, lot_number: 'L-0', expiry_date: '2098-12-31' };
    const { data } = await api.post('/inventory/goods-receipts', { received_date: '2026-03-01', items: [bottles] });
    await api.post(`/inventory/goods-receipts/${data.data.id}/confirm`);
    const lots: { data: { id: string }[] } = (await api.get(`/products/${id}/batches`)).data;
    return lots.data[0]?.id ?? '';
  }, product);
  const left = (lot: string) =>
    page.evaluate(
      async (id) => (await globalThis.shopApi?.get(`/distribution/by-batch/${id}`))?.data.batch.remaining_quantity,
      lot,
    );
  const pickLate = async () => {
    await button(page, /^Syrup/).click();
    await button(page, /^Lot L-1/).click();
    if (phone) await button(page, /^Review sale/).click();
  };

  await button(page, phone ? 'Register' : 'Point of Sale').click();
  await button(page, /POS Terminal/).click();
  await pickLate();
  await button(page, /^Charge/).click();
  await button(page, /^Complete sale/).click();
  await expect(page.getByText('Sale complete')).toBeVisible();
  expect([await left(soon), await left(late)]).toEqual([5, 80]);

  await button(page, 'Next sale').click();
  await pickLate();
  const notes = { recall_notes: 'Glass found in two bottles' };
  await page.evaluate(([lot, body]) => globalThis.shopApi?.post(`/distribution/recall/${lot}`, body), [
    late,
    notes,
  ] as const);
  await button(page, /^Charge/).click();
  await expect(page.getByText('Lot L-1 of Syrup <60 ml> & spoon was recalled.')).toBeVisible();
  await button(page, /^Batch L-1/).click();
  await button(page, /^Lot L-0/).click();
  await button(page, /^Charge/).click();
  await button(page, /^Complete sale/).click();
  await expect(page.getByText('Sale complete')).toBeVisible();
  expect([await left(soon), await left(late)]).toEqual([4, 80]);
});

test('incoming and outgoing goods are listed, for the shop and for one product', async ({ page }) => {
  await startShop(page);
  await sellLot(page);
  await page.goto('/online/movements');
  await unlock(page);
  await expect(page.getByText('5 movements')).toBeVisible();
  await page.getByRole('tab', { name: 'Returns' }).click();
  await expect(page.getByText('2 movements')).toBeVisible();
  const search = page.getByRole('textbox', { name: 'Search a product by name, SKU or barcode…' });
  await search.fill('syr');
  await expect(page.getByText('1 product', { exact: true })).toBeVisible();
  await search.fill('');
  await expect(page.getByText('2 movements')).toBeVisible();
  await search.fill('480000000017');
  await expect(page.getByText('1 product', { exact: true })).toBeVisible();
  await page.getByRole('button', { name: 'Open Syrup <60 ml> & spoon' }).click();

  for (const figure of ['+106', '-25', '+81']) {
    await expect(page.getByText(figure, { exact: true }).first()).toBeVisible();
  }
  await page.getByRole('button', { name: 'Return, net +6' }).click();
  await expect(page.getByText('2 movements')).toBeVisible();
  await page.getByRole('button', { name: 'Return, net +6' }).click();
  await expect(page.getByText('5 movements')).toBeVisible();
  const filters = page.getByRole('button', { name: 'Filters' });
  if (await filters.isVisible()) await filters.click();
  await page.getByRole('textbox', { name: 'Lot number' }).fill('X');
  await expect(page.getByText('No movements match')).toBeVisible();
  await page.getByRole('button', { name: 'Clear filters' }).click();
  await page
    .getByRole('button', { name: /^(View movement|Open Sale)/ })
    .first()
    .click();
  await expect(page.getByRole('dialog').getByText('SO-000001')).toBeVisible();

  await page.goto('/online/stock');
  await unlock(page);
  await page.getByRole('button', { name: 'Open Syrup <60 ml> & spoon' }).click();
  await page.getByRole('button', { name: 'Stock movements' }).click();
  await expect(page.getByText('5 movements')).toBeVisible();
});

test('a lot can be sold to the end of its last day, and every page agrees on a device set to another time zone', async ({
  page,
}) => {
  const device = await page.context().newCDPSession(page);
  await device.send('Emulation.setTimezoneOverride', { timezoneId: 'America/Los_Angeles' });
  await page.clock.setFixedTime('2026-03-14T15:50:00Z');
  await startShop(page);
  const { lot, product } = await sellLot(page, { expiry: '2026-03-14' });
  const open = async (path: string) => {
    await page.goto(path);
    await unlock(page);
  };
  await open(`/online/distribution/${lot}`);
  await expect(page.getByText('Active · 81 pc on hand')).toBeVisible();
  await expect(page.getByText('03/14/2026 · today')).toBeVisible();
  await page.getByRole('button', { name: 'Print FDA report' }).click();
  const printed = page.frameLocator('iframe[title="Printed document"]');
  await expect(printed.getByText('Expiry Mar 14, 2026')).toHaveCount(1);
  await expect(printed.getByText(/^Printed Mar 14, 2026, 11:50 PM/)).toHaveCount(1);
  const download = page.waitForEvent('download');
  await page.getByRole('button', { name: 'Export CSV' }).click();
  const file = await download;
  expect(file.suggestedFilename()).toBe('distribution-L-1-2026-03-14.csv');
  expect(await readFile(await file.path(), 'utf8')).toContain('2026-03-14T23:50:00+08:00');
  expect(await sellOne(page, product)).toBe('sold');
  await open('/online/expiry');
  await expect(page.getByText('Nothing here')).toBeVisible();

  await page.clock.setFixedTime('2026-03-14T16:00:00Z');
  await open(`/online/distribution/${lot}`);
  await expect(page.getByText('Expired', { exact: true })).toHaveCount(2);
  expect(await sellOne(page, product)).toMatch(/stock|expired/i);
  await open('/online/expiry');
  await expect(page.getByText('1 lot', { exact: true })).toBeVisible();
});

test('a recall that is refused says why, and keeps its reason', async ({ page }) => {
  await startShop(page);
  const { lot } = await sellLot(page);
  await page.goto(`/online/distribution/${lot}`);
  await unlock(page);
  await page.getByRole('button', { name: 'Mark as recalled' }).click();
  await page.getByLabel('Recall reason').fill('Glass found in two bottles');
  const notes = { recall_notes: 'Somebody was faster' };
  await page.evaluate(([id, body]) => globalThis.shopApi?.post(`/distribution/recall/${id}`, body), [
    lot,
    notes,
  ] as const);
  await page.getByRole('button', { name: 'Confirm recall' }).click();
  await expect(page.getByText('This batch has already been recalled.')).toBeVisible();
  await expect(page.getByLabel('Recall reason')).toHaveValue('Glass found in two bottles');
  await page.getByRole('dialog').getByRole('button', { name: 'Close' }).click();
  await expect(page.getByText('Somebody was faster')).toBeVisible();
});
