import { expect, test } from 'vitest';

import { barcodeSpellings } from './barcode';

test.each([
  ['0012345678905', ['012345678905', '0012345678905']],
  [' 012345678905 ', ['012345678905', '0012345678905']],
  ['4801234567897', ['4801234567897']],
  ['01234565', ['01234565']],
  ['0ABC-1', ['0ABC-1']],
])('the code %s is stored as %j', (code, spellings) => {
  expect(barcodeSpellings(code)).toEqual(spellings);
});
