import { expect, test } from 'vitest';

import { refusalToLeave } from './leaving';

test.each([
  { online: true, pending: 0, refused: 0, title: null },
  { online: false, pending: 0, refused: 0, title: 'Offline' },
  { online: false, pending: 1, refused: 0, title: '1 unsynced sale' },
  { online: true, pending: 4, refused: 1, title: '3 unsynced sales' },
  { online: true, pending: 2, refused: 2, title: null },
])('leaving with %o', ({ title, ...status }) => {
  expect(refusalToLeave(status)?.[0] ?? null).toBe(title);
});
