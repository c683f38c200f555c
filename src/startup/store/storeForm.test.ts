import { expect, test } from 'vitest';

import type { StoreSettings } from '@/devicedb/storeSettings';

import { readStoreForm, startStoreForm } from './storeForm';

const STORED: StoreSettings = {
  businessName: '',
  ownerName: null,
  address: ' Quezon Avenue ',
  tin: '123-456-789',
  vatEnabled: true,
  vatRegistered: true,
  contactNumber: null,
  showReceiptHeader: false,
  footerNote: 'Salamat po!',
};

test('a first setup charges no VAT, and leaves out what was not filled in', () => {
  const form = { ...startStoreForm(null, 'Maria'), businessName: ' Sari-sari ', address: '  ' };
  expect(readStoreForm(form, null)).toEqual({
    businessName: 'Sari-sari',
    ownerName: 'Maria',
    address: null,
    tin: null,
    vatEnabled: false,
    vatRegistered: false,
    contactNumber: null,
    showReceiptHeader: true,
    footerNote: null,
  });
});

test('what a store has set stays, and one that charges no VAT is not registered for it', () => {
  const form = startStoreForm(STORED, '');
  expect(readStoreForm(form, STORED)).toEqual({ ...STORED, address: 'Quezon Avenue' });
  expect(readStoreForm({ ...form, vatEnabled: false }, STORED)).toMatchObject({ vatRegistered: false });
});
