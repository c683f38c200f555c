import { expect, test } from 'vitest';

import { accountBody, accountDraft, mapBankAccount, NEW_ACCOUNT } from './bankAccounts';
import { discountBody, discountDraft, mapDiscountType, NEW_DISCOUNT } from './discountTypes';
import { mapPaymentMethod } from './paymentMethods';

test('what a reply leaves out counts as a payment method in use, of another type', () => {
  const method = { id: '7', name: 'Maya', type: 'other', isActive: true, isSystem: false, sortOrder: 0 };
  expect(mapPaymentMethod({ id: 7, name: 'Maya', is_active: null })).toEqual(method);
  expect(mapPaymentMethod({ id: 7, name: 'Maya', is_active: 0, sort_order: '3' })).toMatchObject({
    isActive: false,
    sortOrder: 3,
  });
});

test.each([
  [{ value: '20' }, '20%'],
  [{ value: 12.5, type: 'fixed_amount' }, '₱12.5'],
  [{ value: 12.5, type: 'fixed_amount', value_display: 'PHP 12.50' }, 'PHP 12.50'],
])('the discount %j reads %s', (wire, display) => {
  expect(mapDiscountType(wire).valueDisplay).toBe(display);
});

const TERMS = {
  requires_id: false,
  id_label: null,
  id_placeholder: null,
  modules_visibility: null,
  applies_to: 'transaction',
  requires_approval: false,
  requires_vat_exemption: false,
};

test.each([
  ['a new type sends all of it', {}, { ...TERMS, code: 'promo', type: 'percentage' }],
  ['an edited one keeps its code and kind', { id: 'd1', modules: ['pos'] }, { ...TERMS, modules_visibility: ['pos'] }],
  ['one that the law sets keeps its terms', { id: 'd1', philhealth: true }, {}],
])('%s', (_, change, terms) => {
  const draft = { ...NEW_DISCOUNT, name: ' Promo ', code: 'promo', value: '1,250.50', idLabel: 'Senior ID' };
  const always = { name: 'Promo', value: 1250.5, description: null, is_active: true };
  expect(discountBody({ ...draft, ...change })).toEqual({ ...always, ...terms });
});

test('a discount type comes back from its form as it was', () => {
  const wire = {
    ...TERMS,
    name: 'Senior',
    value: 20,
    requires_id: true,
    id_label: 'OSCA ID',
    modules_visibility: ['x'],
  };
  expect(discountBody(discountDraft(mapDiscountType({ ...wire, id: 'd1', description: 'By law' })))).toEqual({
    ...wire,
    description: 'By law',
    is_active: true,
  });
});

test('an account of a branch that the user does not see stays with it', () => {
  const draft = accountDraft(mapBankAccount({ id: 'b1', branch_id: 9, bank_name: 'Island', account_name: 'Store' }));
  expect(accountBody({ ...draft, sortOrder: '', notes: ' ' })).toEqual({
    branch_id: '9',
    bank_name: 'Island',
    account_name: 'Store',
    account_number_masked: null,
    is_active: true,
    sort_order: 0,
    notes: null,
  });
  expect(accountBody(NEW_ACCOUNT)).toMatchObject({ branch_id: null });
});
