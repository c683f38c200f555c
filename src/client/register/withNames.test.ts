import { expect, test } from 'vitest';

import { withNames } from './withNames';

const names = new Map([
  ['72953566-8b40-99b1-df14-aca362a67f38', 'Soap'],
  ['a2953566-8b40-99b1-df14-aca362a67f38', 'Comb'],
  ['2', 'Brush'],
]);

test.each([
  ['Unknown product a2953566-8b40-99b1-df14-aca362a67f38.', 'Unknown product Comb.'],
  ['Unknown product 72953566-8b40-99b1-df14-aca362a67f38.', 'Unknown product Soap.'],
  ['Only 2 left, 2.5 ordered.', 'Only 2 left, 2.5 ordered.'],
])('%s', (refusal, told) => expect(withNames(refusal, names)).toBe(told));
