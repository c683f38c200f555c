import { expect, test } from 'vitest';

import { NEW_LEVEL } from '@/client/products/priceLevels';

import { levelErrors } from './levelErrors';

test.each([
  ['', true],
  ['  ', true],
  ['0', true],
  ['7.5', true],
  ['1000', true],
  ['1000.01', false],
  ['-1', false],
  ['ten', false],
])('a markup of "%s" is valid: %s', (markup, valid) => {
  expect(levelErrors({ ...NEW_LEVEL, markup }).markup === undefined).toBe(valid);
});
