import { expect, test } from 'vitest';

import { restoreQuestion } from './restoreQuestion';

const none = { shopName: '', exportedAt: '', owners: [] };

test.each([
  [none, 'This cannot be undone.'],
  [
    { shopName: 'Corner\nStore', exportedAt: '2026-03-02T01:05:00.000Z', owners: ['Eva'] },
    'The backup of “Corner Store” was made on 03/02/2026 9:05 AM. The backup has 1 active owner: Eva.',
  ],
  [
    { ...none, shopName: 'Corner Store', exportedAt: 'soon' },
    'The backup of “Corner Store” was made at an unknown time.',
  ],
  [{ ...none, owners: ['Eva\n\n', 'B'.repeat(1000)] }, `The backup has 2 active owners: Eva, ${'B'.repeat(60)}.`],
  [
    { ...none, owners: Array<string>(1010).fill('Eva') },
    `The backup has 1,010 active owners: ${Array(10).fill('Eva').join(', ')} and 1,000 more.`,
  ],
])('%j', (backup, end) => {
  expect(restoreQuestion(backup).slice(-end.length)).toBe(end);
});
