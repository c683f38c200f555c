import { expect, test } from 'vitest';

import { isLockedOnReturn } from './lockTimes';

test.each([
  { away: 'five minutes', now: 300_000, leftAt: 0, locked: false },
  { away: 'a moment more', now: 300_001, leftAt: 0, locked: true },
  { away: 'one minute, past the end of the day', now: 43_200_000, leftAt: 43_140_000, locked: true },
  { away: 'a moment, by a clock that was put right', now: 3_540_000, leftAt: 3_600_000, locked: false },
  { away: 'hours, by a clock that was set back', now: 3_539_999, leftAt: 3_600_000, locked: true },
  { away: 'hours, by a clock that was set to when they left', now: 60_000, leftAt: 0, awake: 7_200_000, locked: true },
  { away: 'unseen', now: 43_199_999, leftAt: null, locked: false },
])('whoever was away for $away finds the device locked: $locked', ({ now, leftAt, awake = 0, locked }) => {
  const left = leftAt === null ? null : { clock: leftAt, awake: 0 };
  expect(isLockedOnReturn({ now: { clock: now, awake }, left, expiresAt: 43_200_000 })).toBe(locked);
});
