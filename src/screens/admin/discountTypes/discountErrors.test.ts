import { expect, test } from 'vitest';

import { NEW_DISCOUNT } from '@/client/admin/discountTypes';

import { discountErrors } from './discountErrors';

const SENIOR = { ...NEW_DISCOUNT, name: 'Senior', code: 'sc', value: '20' };
const AMOUNT = { type: 'fixed_amount' } as const;

test.each([
  [{}, {}],
  [
    { name: ' ', code: '', value: ' ' },
    { name: '', code: '', value: '' },
  ],
  [{ code: 'senior-1' }, { code: 'Lowercase letters, numbers and underscores only.' }],
  // It can't be changed any more, whatever a server has allowed.
  [{ id: 'd1', code: 'Senior 1' }, {}],
  [{ value: '100' }, {}],
  [{ value: '100.5' }, { value: 'Enter 0 to 100.' }],
  [{ value: '100.5', philhealth: true }, {}],
  [{ value: '-1', philhealth: true }, { value: 'Enter 0 to 100.' }],
  [{ ...AMOUNT, value: '1,250.50' }, {}],
  [{ ...AMOUNT, value: '12,5' }, { value: 'Enter 0 or more.' }],
  [
    { ...AMOUNT, requiresVatExemption: true },
    { requiresVatExemption: 'A discount that removes VAT must be a percentage.' },
  ],
])('%j is told %j', (change, errors) => {
  expect(JSON.parse(JSON.stringify(discountErrors({ ...SENIOR, ...change })))).toEqual(errors);
});
