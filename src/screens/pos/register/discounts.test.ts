import { expect, test } from 'vitest';

import type { DiscountTypeRecord } from '@/rules/records/DiscountTypeRecord';

import { discountNeeds, discountsForScope, discountValue, sanitizeDiscountId } from './discounts';

const type = (fields: Partial<DiscountTypeRecord>): DiscountTypeRecord => ({
  id: 'd',
  name: 'Discount',
  code: null,
  type: 'percentage',
  value: 10,
  requires_vat_exemption: false,
  requires_id: false,
  requires_approval: false,
  is_active: true,
  id_label: null,
  id_placeholder: null,
  sort_order: 0,
  ...fields,
});

test('each discount is only offered where it applies, and an inactive one nowhere', () => {
  const types = [
    type({ id: 'of old' }),
    type({ id: 'sale', applies_to: 'transaction' }),
    type({ id: 'line', applies_to: 'line_item' }),
    type({ id: 'past', applies_to: 'line_item', is_active: false }),
  ];
  const offered = (scope: 'transaction' | 'line_item') => discountsForScope(types, scope).map(({ id }) => id);
  expect([offered('transaction'), offered('line_item')]).toEqual([['of old', 'sale'], ['line']]);
});

test.each([
  [{ value: '20.00' }, '20%', ''],
  [{ type: 'fixed_amount', value: 1500, requires_id: true }, '1,500.00', 'ID required'],
  [{ requires_id: true, requires_approval: true }, '10%', 'ID required · Manager approval'],
] as const)('a discount of %j', (fields, value, needs) => {
  expect([discountValue(type(fields)), discountNeeds(type(fields))]).toEqual([value, needs]);
});

test.each([
  ['SC 12-ab/c', 'SC12-abc'],
  [' ñ/ ', ''],
  ['7'.repeat(150), '7'.repeat(100)],
])('the ID number %j', (typed, printed) => {
  expect(sanitizeDiscountId(typed)).toBe(printed);
});
