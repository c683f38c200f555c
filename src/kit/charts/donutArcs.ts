export const RING_RADIUS = 40;
export const RING_LENGTH = 2 * Math.PI * RING_RADIUS;

const GAP = 1.2;

export interface DonutArc {
  label: string;
  color: string;
  /** How far along the ring it begins. */
  start: number;
  length: number;
}

/**
 * The arcs of shares in percent, each a little short of the next. A negative share gets none, and the others, which
 * then make more than a hundred, share the ring among them.
 */
export function donutArcs(shares: readonly { label: string; color: string; w: number }[]): DonutArc[] {
  const drawn = shares.filter(({ w }) => w > 0);
  const whole = Math.max(
    100,
    drawn.reduce((sum, { w }) => sum + w, 0),
  );
  let start = 0;
  const arcs = drawn.map(({ label, color, w }) => {
    const share = (w / whole) * RING_LENGTH;
    const arc = { label, color, start, length: share - GAP };
    start += share;
    return arc;
  });
  return arcs.filter(({ length }) => length > 0);
}
