import { expect, test } from 'vitest';

import { mapPrefs, mapTenant } from './tenantSettings';

test('a bare record reads as an empty profile with every default', () => {
  expect(mapTenant({ name: 12, country: '', preferences: 'none' })).toMatchObject({
    name: '',
    country: 'Philippines',
    logoUrl: null,
    hasPreprintedInvoice: false,
    prefs: { timezone: 'Asia/Manila', lowStockDays: '7', headerSource: 'branch', docShowHeader: true, offsetX: '0' },
  });
});

test.each([
  ['http://10.0.0.5/storage/logos/a.png?v=2', 'http://localhost:8000/storage/logos/a.png?v=2'],
  ['HTTPS://cdn.test/storage/a.png', 'http://localhost:8000/storage/a.png'],
  ['https://cdn.test/files/storage/a.png', 'https://cdn.test/files/storage/a.png'],
  ['file:///data/storage/logo.png', 'file:///data/storage/logo.png'],
])('the logo %s is shown from %s', (stored, shown) => {
  expect(mapTenant({ logo_url: stored }).logoUrl).toBe(shown);
});

test('an emptied footer stays empty, a missing one gets its default', () => {
  expect(mapPrefs({ document_footer: '', receipt_footer: null })).toMatchObject({
    docFooter: '',
    receiptFooter: 'Thank you! Come again.',
  });
  expect(mapPrefs({ low_stock_alert_days: 15, invoice_preprint_offset_y: 'wide' })).toMatchObject({
    lowStockDays: '15',
    offsetY: '0',
  });
});
