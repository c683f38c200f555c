/** How long an unlocked device stays so, however busy it is. */
export const UNLOCKED_MS = 43_200_000;
const AWAY_MS = 300_000;
/** By how much phones put their clocks right by themselves. */
const CORRECTION_MS = 60_000;

interface Return {
  now: number;
  /** When the app left the foreground; null when nobody saw it leave. */
  leftAt: number | null;
  expiresAt: number;
}

/** Whether the device is locked for whoever comes back to the app. A clock that was set back would hide how late it is. */
export function isLockedOnReturn({ now, leftAt, expiresAt }: Return): boolean {
  if (now >= expiresAt) return true;
  return leftAt !== null && (now - leftAt > AWAY_MS || leftAt - now > CORRECTION_MS);
}
