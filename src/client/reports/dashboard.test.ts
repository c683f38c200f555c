import { expect, test } from 'vitest';

import { applyDisplayPrefs } from '@/rules/displayPrefs';
import { openShop } from '@/testing/shop';

import { fetchDashboard, mapDashboardAll } from './dashboard';

test('a new shop has a whole dashboard', async () => {
  const shop = await openShop();
  const dashboard = await fetchDashboard('30d');
  await shop.close();
  expect(dashboard).toMatchObject({ revenue: 0, changePercent: null, backup: { lastAt: null, hasData: false } });
  expect(dashboard.chart).toHaveLength(30);
  expect(dashboard.ar.aging).toHaveLength(3);
});

test('a reply without blocks reads as zeros and empty lists', () => {
  expect(mapDashboardAll('maintenance')).toMatchObject({
    revenue: 0,
    changePercent: null,
    backup: null,
    chart: [],
    inventoryAlerts: [],
    ar: { total: 0, aging: [], topUnpaid: [] },
  });
});

test('no change at all is a change of 0', () => {
  expect(mapDashboardAll({ summary: { revenue: { change_percent: 0 } } }).changePercent).toBe(0);
});

test.each([
  ['out_of_stock', { product_name: ' ', variant_name: ' ' }, 'Product', 'Out of stock'],
  ['low_stock', { product_name: 'Rice', qty_on_hand: '4.500', warehouse_name: 'Main ' }, 'Rice', 'Main · 4.5 left'],
  [
    'near_expiry',
    { product_name: 'Milk', variant_name: ' 1 L', expiry_date: '2026-03-14T00:00:00Z', days_until_expiry: 12 },
    'Milk · 1 L',
    'Expires 03/14/2026 · 12d',
  ],
  [
    'near_expiry',
    { product_name: 'Milk', expiry_date: '2026-03-14', days_until_expiry: null },
    'Milk',
    'Expires 03/14/2026',
  ],
  ['near_expiry', { product_name: 'Milk', days_until_expiry: 0 }, 'Milk', 'Expires soon · 0d'],
])('an alert of %s with %j', (type, alert, name, detail) => {
  expect(mapDashboardAll({ inventory_alerts: { [type]: [alert] } }).inventoryAlerts).toEqual([{ type, name, detail }]);
});

test('an expiry is written as the shop writes dates', () => {
  applyDisplayPrefs({ date_format: 'DD/MM/YYYY' });
  const near_expiry = [{ product_name: 'Milk', expiry_date: '2027-06-07' }];
  const [alert] = mapDashboardAll({ inventory_alerts: { near_expiry } }).inventoryAlerts;
  applyDisplayPrefs();
  expect(alert?.detail).toBe('Expires 07/06/2027');
});
