import { expect, test } from 'vitest';

import { invitationErrors, newUserErrors, pinErrors } from './userRules';

const NONE = { name: undefined, secret: undefined, confirmation: undefined, roleId: undefined };

test.each([
  ['pin', '1234', '1234', NONE],
  ['pin', '123', '123', { ...NONE, secret: 'Use at least 4 digits.' }],
  ['pin', '1234', '1235', { ...NONE, confirmation: 'The two PINs do not match.' }],
  ['pin', '', '', { ...NONE, secret: '', confirmation: '' }],
  ['password', 'mangga', 'mangga', NONE],
  [
    'password',
    'mangg',
    'mang',
    {
      ...NONE,
      secret: 'Use at least 6 characters.',
      confirmation: 'The two passwords do not match.',
    },
  ],
] as const)('a new user with the %s "%s", confirmed as "%s"', (method, secret, confirmation, errors) => {
  expect(newUserErrors({ name: 'Ana', method, secret, confirmation, roleId: 'role_cashier' })).toEqual(errors);
});

test('a new user needs a name and a role', () => {
  const user = { name: ' ', method: 'pin', secret: '1234', confirmation: '1234', roleId: '' } as const;
  expect(newUserErrors(user)).toEqual({ ...NONE, name: '', roleId: '' });
});

test('only one’s own PIN asks for the present one', () => {
  const change = { userId: 'u', currentPin: '', pin: '1234', pinConfirmation: '1234' };
  expect([pinErrors(change, false).currentPin, pinErrors(change, true).currentPin]).toEqual([undefined, '']);
});

test.each([
  [' ana@shop.example ', undefined],
  ['ana@shop', 'Enter a valid email address.'],
  ['ana reyes@shop.example', 'Enter a valid email address.'],
  [' ', ''],
])('an invitation to "%s" is wrong by %s', (email, error) => {
  const invitation = { name: 'Ana', email, roleId: 'role_cashier', branchIds: [] };
  const branchIds = 'At least one branch is required.';
  expect(invitationErrors(invitation)).toEqual({ name: undefined, email: error, roleId: undefined, branchIds });
});
