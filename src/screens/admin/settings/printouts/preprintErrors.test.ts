import { expect, test } from 'vitest';

import { mapPrefs } from '@/client/settings/tenantSettings';

import { preprintErrors } from './preprintErrors';

test.each<[string, boolean]>([
  ['', true],
  ['-10', true],
  ['2.5', true],
  ['10.5', false],
  ['-11', false],
  ['wide', false],
])('an offset of "%s" can be printed: %j', (offsetX, fits) => {
  const printout = { ...mapPrefs({}), offsetX, preprintEnabled: true };
  expect(preprintErrors(printout).offsetX === undefined).toBe(fits);
  expect(preprintErrors({ ...printout, preprintEnabled: false })).toEqual({});
});
