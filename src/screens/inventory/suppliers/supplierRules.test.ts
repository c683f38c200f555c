import { expect, test } from 'vitest';

import {
  mapSupplier,
  NEW_SUPPLIER,
  supplierBody,
  supplierDraft,
  type SupplierDraft,
} from '@/client/inventory/suppliers';

import { supplierProblem } from './supplierRules';

test.each<[Partial<SupplierDraft>, string | null]>([
  [{}, null],
  [{ name: ' ' }, 'Enter the supplier name.'],
  [{ phone: '(02) 812-34' }, null],
  [{ phone: '+63 917', email: 'bad' }, 'Phone needs at least 7 digits.'],
  [{ email: ' orders@mercury.example ' }, null],
  [{ email: 'orders @mercury.example' }, 'Email looks invalid.'],
  [{ email: 'orders.mercury.example' }, 'Email looks invalid.'],
  [{ email: 'orders@mercury' }, 'Email looks invalid.'],
])('%j gives the problem %j', (change, problem) => {
  expect(supplierProblem({ ...NEW_SUPPLIER, name: 'Mercury', ...change })).toBe(problem);
});

test('emptying a field clears the stored value, and an incomplete reply can still be shown', () => {
  const row = mapSupplier({ id: 7, name: ' ', phone: '0917', is_active: 0 });
  expect(row).toMatchObject({ id: '7', name: 'Supplier', phone: '0917', email: null, isActive: false, receipts: 0 });
  expect(mapSupplier({}).isActive).toBe(true);
  expect(supplierBody({ ...supplierDraft(row), phone: ' ' })).toMatchObject({ phone: null, is_active: false });
});
