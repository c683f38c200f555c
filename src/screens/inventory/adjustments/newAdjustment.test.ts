import { afterEach, expect, test } from 'vitest';

import type { AdjustmentForm } from '@/client/inventory/adjustments';
import type { ProductVariant } from '@/client/products/productStock';
import { setActiveMode } from '@/rules/activeMode';

import { fullestWarehouse, hasTypedQuantity, NEW_ADJUSTMENT } from './newAdjustment';

afterEach(() => setActiveMode(null));

const REMOVAL = { mode: 'batch_correction', productId: 'syrup', warehouseId: 'main', quantity: '5' } as const;
const PRICES = { sellingPrice: 50, costPrice: null } as const;
const CHERRY: ProductVariant = { id: 'cherry', name: 'Cherry', sku: null, barcode: null, isActive: true, ...PRICES };

test.each<[string, Partial<AdjustmentForm>, readonly ProductVariant[] | undefined, boolean]>([
  ['a removal', REMOVAL, [], true],
  ['a count', { ...REMOVAL, mode: 'count_correction', counts: { A: '3' } }, [], true],
  ['a removal, while lots are counted', { ...REMOVAL, mode: 'count_correction', counts: { A: ' ' } }, [], false],
  ['a removal of the previous product', { ...REMOVAL, productId: '' }, [], false],
  ['a removal before its warehouse is known', { ...REMOVAL, warehouseId: '' }, [], false],
  ['a removal before its variant is picked', REMOVAL, [CHERRY], false],
  ['a removal before its variants are read', REMOVAL, undefined, false],
  ['a removal of a variant', { ...REMOVAL, variantId: 'cherry' }, [CHERRY], true],
])('%s keeps a scan from going on to the next product: %s', (_, form, variants, isTyped) => {
  setActiveMode('online');
  expect(hasTypedQuantity({ ...NEW_ADJUSTMENT, ...form }, variants)).toBe(isTyped);
});

test('of two warehouses with one name, the one with the goods is proposed', () => {
  const stock = { branch: null, variant: null, reserved: 0, reorderPoint: 0, avgCost: null, isLow: false };
  const rows = [
    { ...stock, id: '1', warehouse: 'Main', warehouseId: 'cebu', onHand: 1 },
    { ...stock, id: '2', warehouse: 'Main', warehouseId: 'davao', onHand: 9 },
  ];
  const names = ['cebu', 'davao'].map((id) => ({ id, name: 'Main' }));
  expect(fullestWarehouse(rows, names)).toBe('davao');
});
