import { afterEach, expect, test } from 'vitest';

import { setActiveMode } from '@/rules/activeMode';

import { mapPrefs, mapTenant, preferencesBody, printoutBody, profileBody } from './tenantSettings';

afterEach(() => setActiveMode(null));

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

test('a profile is sent whole and trimmed, its VAT choice to the device alone', () => {
  const profile = { ...mapTenant({}), name: ' Botika ', postalCode: ' 6000', vatEnabled: false, vatRegistered: true };
  const sent = profileBody(profile);
  expect(sent).toMatchObject({ name: 'Botika', tagline: '', postal_code: '6000', country: 'Philippines' });
  expect(Object.keys(sent)).toHaveLength(13);
  setActiveMode('offline');
  expect(profileBody(profile)).toEqual({ ...sent, vat_enabled: false, vat_registered: false });
});

test('each page of preferences sends its own', () => {
  const prefs = { ...mapPrefs({}), lowStockDays: '090', orderPriceLevelId: 'lvl-2', receiptFooter: ' Salamat! ' };
  expect(preferencesBody(prefs).preferences).toEqual({
    timezone: 'Asia/Manila',
    currency: 'PHP',
    date_format: 'MM/DD/YYYY',
    low_stock_alert_days: 90,
    expiry_alert_days: 30,
    allow_low_stock_ordering: false,
    pos_default_price_level_id: null,
    order_default_price_level_id: 'lvl-2',
  });
  expect(printoutBody({ ...prefs, offsetX: '-2.5', offsetY: 'x' }).preferences).toEqual({
    document_show_header: true,
    print_header_source: 'branch',
    print_show_branch_contact: false,
    document_show_bir_notice: true,
    document_footer: 'Thank you for your business.',
    receipt_show_header: true,
    receipt_footer: ' Salamat! ',
    invoice_preprint_enabled: false,
    invoice_preprint_vat_inclusive: false,
    invoice_preprint_offset_x: -2.5,
    invoice_preprint_offset_y: 0,
  });
});
