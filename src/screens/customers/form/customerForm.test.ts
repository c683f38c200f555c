import { expect, test } from 'vitest';

import { NEW_ADDRESS, NEW_CUSTOMER, type CustomerDraft } from '@/client/customers/customerDraft';

import { withAddress } from './addresses';
import { customerErrors, whatToCheck } from './customerErrors';

const ANA = { ...NEW_CUSTOMER, firstName: 'Ana', lastName: 'Cruz' };

test.each<[string | null, Partial<CustomerDraft>]>([
  [null, {}],
  [null, { creditLimit: '', email: ' ' }],
  [null, { creditLimit: '1,500.50', email: ' a@b.ph ' }],
  ['Check the name', { lastName: ' ' }],
  ['Check the name', { type: 'company' }],
  ['Check the email', { email: 'ana@shop' }],
  ['Check the email', { email: 'a b@shop.ph' }],
  ['Check the credit limit', { creditLimit: '-1' }],
  ['Check the credit limit', { creditLimit: '1.500.5' }],
  ['Check the name, email, address line 1', { firstName: '', email: 'x', addresses: [NEW_ADDRESS] }],
])('%s: %o', (expected, change) => {
  const errors = customerErrors({ ...ANA, ...change });
  expect(whatToCheck((field) => errors[field] !== undefined)).toBe(expected);
});

test('one address at most is the default', () => {
  const first = { ...NEW_ADDRESS, line1: 'first', isDefault: true };
  const second = { ...NEW_ADDRESS, line1: 'second' };
  const defaults = (change: object) => withAddress([first, second], 1, change).map(({ isDefault }) => isDefault);
  expect(defaults({ isDefault: true })).toEqual([false, true]);
  expect(defaults({ city: 'Manila' })).toEqual([true, false]);
  expect(defaults({ isDefault: false })).toEqual([true, false]);
});
