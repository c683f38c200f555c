import { expect, test } from 'vitest';

import { restoreQuestion } from './restoreQuestion';

test.each([
  [[], 'This cannot be undone.'],
  [['Eva'], 'The backup has 1 active owner: Eva.'],
  [['Eva\n\n', 'B'.repeat(1000)], `The backup has 2 active owners: Eva, ${'B'.repeat(60)}.`],
  [
    Array<string>(1010).fill('Eva'),
    `The backup has 1,010 active owners: ${Array(10).fill('Eva').join(', ')} and 1,000 more.`,
  ],
])('%j', (owners, end) => {
  expect(restoreQuestion(owners).endsWith(end)).toBe(true);
});
