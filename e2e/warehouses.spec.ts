import { expect } from '@playwright/test';

import { startOnline } from './online';
import { openPage, test } from './shop';

test('stock is counted where it lies, by variant, and its movements are found by warehouse', async ({
  page,
  viewport,
}) => {
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
  const phone = (viewport?.width ?? 0) < 768;
  await startOnline(page);
  const syrup = await page.evaluate(async () => {
    const api = shopApi!;
    const product = { name: 'Syrup', cost_price: 40, selling_price: 50, track_batches: true };
    const { id } = (await api.post('/products', product)).data;
    const lots = [
      { product_id: id, quantity: 10, unit_cost: 40, lot_number: 'HERE', expiry_date: '2030-01-31' },
      { product_id: id, quantity: 25, unit_cost: 40, lot_number: 'THERE', expiry_date: '2031-01-31' },
    ];
    const delivery = await api.post('/inventory/goods-receipts', { received_date: '2026-01-05', items: lots });
    await api.post(`/inventory/goods-receipts/${delivery.data.data.id}/confirm`);
    const bodega = await api.post('/inventory/warehouses', { name: 'Bodega' });
    const { data } = (await api.get(`/products/${id}/batches`)).data;
    const lot = data.find((one: { lot_number: string }) => one.lot_number === 'THERE');
    await api.post(`/inventory/batches/${lot.id}/transfer`, { warehouse_id: bodega.data.id });
    await api.post(`/products/${id}/variants`, { name: 'Cherry' });
    return String(id);
  });

  await page.goto('/online/adjustments/new');
  await page.getByPlaceholder('Search name, SKU or barcode').fill('syr');
  await button(/^Syrup/).click();
  await expect(button('Warehouse: Bodega')).toBeVisible();
  await expect(page.getByText('Pick a product and warehouse first.')).toBeVisible();
  await expect(button('Submit for approval')).toBeDisabled();
  await button('Variant: Select variant…').click();
  await button('Cherry').click();
  await expect(page.getByText('System total 25 pcs.')).toBeVisible();
  await button('Warehouse: Bodega').click();
  await button('Main Warehouse').click();
  await expect(page.getByText('System total 10 pcs.')).toBeVisible();
  await page.getByLabel('Physical count for HERE').fill('9');
  await page.getByLabel('Reason').fill('One is broken');
  await button('Submit for approval').click();
  await expect(page.getByText(/^(Stock adjusted|Adjustment submitted)$/)).toBeVisible();

  await page.goto(`/online/products/movements?id=${syrup}`);
  await expect(page.getByText('Transfer in').first()).toBeVisible();
  if (phone) await button('Filters').click();
  await button('Warehouse: All Warehouses').click();
  await button('Bodega').click();
  await expect(page.getByText('Transfer in').first()).toBeVisible();
  await expect(page.getByText('Transfer out')).toHaveCount(0);
});

test('a draft whose warehouse was switched off goes to the one that its form shows', async ({ page }) => {
  await startOnline(page);
  const draft = await page.evaluate(async () => {
    const { id } = (await shopApi!.post('/products', { name: 'Syrup', selling_price: 50 })).data;
    const items = [{ product_id: id, quantity: 10, unit_cost: 40 }];
    const delivery = await shopApi!.post('/inventory/goods-receipts', { received_date: '2026-01-05', items });
    return String(delivery.data.data.id);
  });
  const left = [
    { id: 'bodega', name: 'Bodega' },
    { id: 'shop', name: 'Shop' },
  ];
  await page.route(/\/inventory\/warehouses/, (route) =>
    route.fulfill({ json: { data: left }, headers: { 'Access-Control-Allow-Origin': '*' } }),
  );
  await page.goto(`/online/receive-new?id=${draft}`);
  await expect(page.getByRole('button', { name: 'Warehouse: Bodega' })).toBeVisible();
  const sent = page.waitForRequest((request) => request.method() === 'PUT');
  await page.getByRole('button', { name: 'Save Draft' }).click();
  expect((await sent).postDataJSON()).toMatchObject({ warehouse_id: 'bodega' });
});

test('an old list of warehouses moves no goods of a draft for a new one', async ({ page }) => {
  await startOnline(page);
  const own = await page.evaluate(async () => {
    const { id } = (await shopApi!.post('/products', { name: 'Syrup', selling_price: 50 })).data;
    const items = [{ product_id: id, quantity: 10, unit_cost: 40 }];
    const { data } = (await shopApi!.post('/inventory/goods-receipts', { received_date: '2026-01-05', items })).data;
    return String(data.warehouse_id);
  });
  const old = [
    { id: 'bodega', name: 'Bodega' },
    { id: 'shop', name: 'Shop' },
  ];
  let isAnswering = true;
  await page.route(/\/inventory\/warehouses/, async (route) => {
    if (isAnswering) await route.fulfill({ json: { data: old }, headers: { 'Access-Control-Allow-Origin': '*' } });
  });
  await openPage(page, '/online/receiving');
  await page.getByRole('button', { name: 'Receive stock' }).click();
  await expect(page.getByRole('button', { name: 'Warehouse: Bodega' })).toBeVisible();
  isAnswering = false;
  await page.goBack();
  await page.getByRole('button', { name: /^Open GR/ }).click();
  await page.getByRole('button', { name: 'Edit' }).click();
  await page.getByLabel('Quantity').fill('11');
  const sent = page.waitForRequest((request) => request.method() === 'PUT');
  await page.getByRole('button', { name: 'Save Draft' }).click();
  expect((await sent).postDataJSON()).toMatchObject({ warehouse_id: own });
});
