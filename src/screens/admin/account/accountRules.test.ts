import { expect, test } from 'vitest';

import { isCompleteSecret, isNewName } from './accountRules';

test.each([
  ['Maria', 'Santos', false],
  [' Maria ', ' Santos', false],
  ['Maria', 'Reyes', true],
  ['Maria', '', true],
  ['  ', 'Reyes', false],
])('the name "%s" "%s" can be saved: %s', (first, last, saved) => {
  expect(isNewName({ first, last }, { first_name: 'Maria', last_name: 'Santos' })).toBe(saved);
});

test.each([
  ['1234', '4321', '4321', 'pin', true],
  ['1234', '4321', '4321', 'password', false],
  ['1234', '432', '432', 'pin', false],
  ['1234', '4321', '4322', 'pin', false],
  ['', '4321', '4321', 'pin', false],
  ['mangga', 'durian', 'durian', 'password', true],
] as const)('from "%s" to "%s", confirmed as "%s", for a %s: %s', (current, next, confirmation, method, ready) => {
  expect(isCompleteSecret({ current, next, confirmation }, method)).toBe(ready);
});
