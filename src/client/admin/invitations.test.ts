/*
 * Checks how the state of an invitation follows from its dates, against a fixed time instead of
 * the clock.
 */
import { expect, test } from 'vitest';

import { mapInvitation } from './invitations';

const NOW = Date.parse('2026-03-02T09:00:00+08:00');

// The last one ended a day before `NOW`, yet having been accepted wins.
test.each([
  [{ expires_at: '2026-03-02T08:59:59+08:00' }, 'expired'],
  [{ expires_at: '2026-03-02T09:00:01+08:00' }, 'pending'],
  [{}, 'pending'],
  [{ expires_at: '2026-03-01T09:00:00+08:00', accepted_at: '2026-02-28T09:00:00+08:00' }, 'accepted'],
])('an invitation with %j is %s', (wire, state) => {
  expect(mapInvitation(wire, NOW).state).toBe(state);
});
