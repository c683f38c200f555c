/** How long an unlocked device stays unlocked, even in constant use. */
export const UNLOCKED_MS = 43_200_000;
const AWAY_MS = 300_000;
/** How far phones correct their clocks by themselves. */
const CORRECTION_MS = 60_000;

/** Checks both the clock that people can set, and one that they can't, which stands still while the device sleeps. */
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

/**
 * Whether the device is locked for somebody who returns to the app. Setting the clock back could otherwise hide how
 * much time has passed.
 */
export function isLockedOnReturn({ now, left, expiresAt }: Return): boolean {
  if (now.clock >= expiresAt) return true;
  if (left === null) return false;
  const away = now.clock - left.clock;
  return Math.max(away, now.awake - left.awake) > AWAY_MS || away < -CORRECTION_MS;
}
