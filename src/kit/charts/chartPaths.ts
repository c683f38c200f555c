/** In drawing units, y growing downwards. */
export type Point = readonly [x: number, y: number];

/** Spreads the values over the width. 0 lies `pad` above the bottom, `max` lies `pad` below the top. */
export function toPoints(values: readonly number[], max: number, width: number, height: number, pad = 10): Point[] {
  const top = max > 0 ? max : 1;
  return values.map((value, index) => [
    values.length === 1 ? width / 2 : (index * width) / (values.length - 1),
    height - pad - (Math.max(0, value) / top) * (height - 2 * pad),
  ]);
}

/** A smooth curve through every point that never overshoots two neighbours, as an SVG path. */
export function smoothPath(points: readonly Point[]): string {
  const [first] = points;
  if (!first) return '';
  const pieces = points.slice(1).map((end, index) => {
    const start = points[index] ?? end;
    const before = points[index - 1] ?? start;
    const after = points[index + 2] ?? end;
    const between = (y: number) => Math.min(Math.max(y, Math.min(start[1], end[1])), Math.max(start[1], end[1]));
    const leave: Point = [start[0] + (end[0] - before[0]) / 6, between(start[1] + (end[1] - before[1]) / 6)];
    const arrive: Point = [end[0] - (after[0] - start[0]) / 6, between(end[1] - (after[1] - start[1]) / 6)];
    return ` C${[leave, arrive, end].map(pair).join(' ')}`;
  });
  return `M${pair(first)}${pieces.join('')}`;
}

function pair([x, y]: Point): string {
  return `${x.toFixed(1)} ${y.toFixed(1)}`;
}
