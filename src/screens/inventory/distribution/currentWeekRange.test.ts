import { expect, test } from 'vitest';

import { currentWeekRange } from './currentWeekRange';

test.each([
  ['2026-03-02', '2026-03-02', '2026-03-08'],
  ['2026-03-08', '2026-03-02', '2026-03-08'],
  ['2026-01-01', '2025-12-29', '2026-01-04'],
])('%s is in the week from %s to %s', (day, from, to) => {
  expect(currentWeekRange(day)).toEqual({ from, to });
});
