/** How long an unlocked device stays so, however busy it is. */
export const UNLOCKED_MS = 43_200_000;
const AWAY_MS = 300_000;
/** By how much phones put their clocks right by themselves. */
const CORRECTION_MS = 60_000;

/** By the clock that people can set, and by one that they can't, which stands still while the device sleeps. */
interface Moment {
  clock: number;
  awake: number;
}

interface Return {
  now: Moment;
  /** When the app left the foreground; null when nobody saw it leave. */
  left: Moment | null;
  expiresAt: number;
}

export function momentIn(ms: number): Moment {
  return { clock: Date.now() + ms, awake: performance.now() + ms };
}

/** Whether the device is locked for whoever comes back to the app. A clock that was set back would hide how late it is. */
export function isLockedOnReturn({ now, left, expiresAt }: Return): boolean {
  if (now.clock >= expiresAt) return true;
  if (left === null) return false;
  const away = now.clock - left.clock;
  return Math.max(away, now.awake - left.awake) > AWAY_MS || away < -CORRECTION_MS;
}
