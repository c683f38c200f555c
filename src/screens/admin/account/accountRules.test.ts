/*
 * Tries the three rules that unlock the save buttons of the account page, with values just inside
 * and just outside each limit.
 */
import { expect, test } from 'vitest';

import { isCompleteSecret, isNewEmail, isNewName } from './accountRules';

// Blanks around a name are no change, so ' Maria ' with ' Santos' can't be saved. The last name
// may be emptied, but the first may not.
test.each([
  ['Maria', 'Santos', false],
  [' Maria ', ' Santos', false],
  ['Maria', 'Reyes', true],
  ['Maria', '', true],
  ['  ', 'Reyes', false],
])('the name "%s" "%s" can be saved: %s', (first, last, saved) => {
  expect(isNewName({ first, last }, { first_name: 'Maria', last_name: 'Santos' })).toBe(saved);
});

// The same secret can pass for one kind and fail for another: '4321' is long enough for a PIN but
// not for a password, and 'durian' has the six characters of a device password but not the eight
// of an account.
test.each([
  ['1234', '4321', '4321', '', 'pin', true],
  ['1234', '4321', '4321', '', 'password', false],
  ['1234', '432', '432', '', 'pin', false],
  ['1234', '4321', '4322', '', 'pin', false],
  ['', '4321', '4321', '', 'pin', false],
  ['mangga', 'durian', 'durian', '', 'password', true],
  ['mangga', 'durian', 'durian', '123456', 'account', false],
  ['mangga', 'durian12', 'durian12', '12345', 'account', false],
  ['mangga', 'durian12', 'durian12', '123456', 'account', true],
] as const)(
  'from "%s" to "%s", confirmed as "%s" and "%s", for a %s: %s',
  (current, next, confirmation, otp, kind, ready) => {
    expect(isCompleteSecret({ current, next, confirmation, otp }, kind)).toBe(ready);
  },
);

// Blanks around the address are accepted, but one inside it is not, and neither is a domain
// without a dot.
test.each([
  [' maria@shop.ph ', '123456', true],
  ['maria@shop.ph', '12345', false],
  ['maria@shop', '123456', false],
  ['maria santos@shop.ph', '123456', false],
])('the address "%s" with the code "%s" can be saved: %s', (email, otp, saved) => {
  expect(isNewEmail({ email, otp })).toBe(saved);
});
