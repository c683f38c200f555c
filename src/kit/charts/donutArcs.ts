export const RING_RADIUS = 40;
export const RING_LENGTH = 2 * Math.PI * RING_RADIUS;

const GAP = 1.2;

interface DonutArc {
  label: string;
  color: string;
  /** How far along the ring the arc starts. */
  start: number;
  length: number;
}

/**
 * The arcs of shares in percent, with a small gap after each. A negative share gets no arc, and the others, which then
 * add up to more than a hundred, are scaled to fill the ring.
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
