import type { SegmentOption } from './Segments';

/** A guess of the room that inline segments need, so that they leave the rest of the line to others. */
export function segmentsWidth(options: readonly SegmentOption[]): number {
  const width = options.reduce(
    (sum, { label, dot, count }) => {
      const badge = isCount(count) ? 18 + 7 * String(count).length + 6 : 0;
      return sum + 7.4 * label.length + (dot ? 12 : 0) + badge + 24;
    },
    6 + 3 * (options.length - 1),
  );
  return Math.ceil(width);
}

/** A count that came as something else than a number shows no badge. */
export function isCount(count: number | undefined): count is number {
  return typeof count === 'number' && !Number.isNaN(count);
}
