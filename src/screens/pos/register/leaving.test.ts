import { expect, test } from 'vitest';

import { refusalToLeave } from './leaving';

test.each([
  { online: true, awaited: 0, title: null },
  { online: false, awaited: 0, title: 'Offline' },
  { online: false, awaited: 1, title: '1 unsynced sale' },
  { online: true, awaited: 3, title: '3 unsynced sales' },
])('leaving with %o', ({ title, ...status }) => {
  expect(refusalToLeave(status)?.[0] ?? null).toBe(title);
});
