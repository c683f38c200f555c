import { DAY } from './businessTime';

/** No device can be right about an earlier day, as this app didn't exist yet. May be raised with a release. */
const RELEASE_DAY = '2026-01-01';

/** A day before it still counts as right: the clock may be set to a zone far away. */
export function isBeforeRelease(now: number): boolean {
  return now < Date.parse(RELEASE_DAY) - DAY;
}
