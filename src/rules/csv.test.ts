import { expect, test } from 'vitest';

import { parseCsv } from './csv';

test.each([
  [
    'a,b\nc,d',
    [
      ['a', 'b'],
      ['c', 'd'],
    ],
  ],
  [
    '\uFEFFname, price \r\nSoap,\r\rRice,5\r\n',
    [
      ['name', ' price '],
      ['Soap', ''],
      ['Rice', '5'],
    ],
  ],
  ['\n , \n"  "\na,,\n', [['a', '', '']]],
  ['"a, ""b""\r\nc",d', [['a, "b"\r\nc', 'd']]],
  ['5" pipe,12" pipe', [['5 pipe,12 pipe']]],
  ['""""', [['"']]],
  ['a,"b,\nc', [['a', 'b,\nc']]],
  ['', []],
])('%j', (text, records) => {
  expect(parseCsv(text)).toEqual(records);
});
