import { expect, test } from 'vitest';

import { readNumber } from './readNumber';

test.each([
  ['1500', 1500],
  ['1,500', 1500],
  ['1,234,567.50', 1_234_567.5],
  [' 12.5 ', 12.5],
  ['7.', 7],
  ['.5', 0.5],
  ['007', 7],
  ['-20', -20],
  ['0', 0],
  ['', 'blank'],
  ['  ', 'blank'],
  ['1,50', 'unreadable'],
  ['0,500', 'unreadable'],
  ['1500,000', 'unreadable'],
  ['1,500,', 'unreadable'],
  ['1.234,50', 'unreadable'],
  ['1.2.3', 'unreadable'],
  ['1e3', 'unreadable'],
  ['0x10', 'unreadable'],
  ['12 pesos', 'unreadable'],
  ['-', 'unreadable'],
  ['.', 'unreadable'],
  ['9'.repeat(400), 'unreadable'],
])('the text "%s" reads as %s', (text, amount) => {
  expect(readNumber(text, 'blank')).toBe(amount);
});
