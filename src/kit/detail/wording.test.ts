import { expect, it } from 'vitest';

import { titleCase } from './wording';

it.each([
  ['net_30', 'Net 30'],
  ['goods__returned-late', 'Goods Returned Late'],
  ['COD', 'COD'],
  ["año d'oro", "Año D'oro"],
  ['_draft', ' Draft'],
  ['', ''],
])('%j reads %j', (key, words) => {
  expect(titleCase(key)).toBe(words);
});
