import { expect, test } from 'vitest';

import { refusalToLeave } from './leaving';

test.each([
  { online: true, pending: 0, refused: 0, shift: null, device: null },
  { online: false, pending: 0, refused: 0, shift: 'Offline', device: 'Offline' },
  { online: false, pending: 1, refused: 0, shift: '1 unsynced sale', device: '1 unsynced sale' },
  { online: true, pending: 4, refused: 1, shift: '3 unsynced sales', device: '3 unsynced sales' },
  // The shift can still be counted and closed. But the next person to sign in could no longer send these sales.
  { online: true, pending: 2, refused: 2, shift: null, device: '2 unsynced sales' },
])('leaving with %o', ({ shift, device, ...status }) => {
  expect(refusalToLeave(status, 'shift')?.[0] ?? null).toBe(shift);
  expect(refusalToLeave(status, 'device')?.[0] ?? null).toBe(device);
});
