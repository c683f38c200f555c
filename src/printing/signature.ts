import { inkOf, SIG_H, SIG_W } from '@/rules/signaturePath';

import { html, type Html } from './html';

type Point = readonly [x: number, y: number];

const POINT = /([ML])\s*(-?[\d.]+)[\s,]+(-?[\d.]+)/g;

/** The strokes of a drawn signature. */
export function parseSignature(path: string): Point[][] {
  const strokes: Point[][] = [];
  for (const [, letter, x, y] of path.matchAll(POINT)) {
    const point: Point = [Number(x), Number(y)];
    const stroke = strokes.at(-1);
    if (letter === 'M' || !stroke) strokes.push([point]);
    else stroke.push(point);
  }
  return strokes;
}

export function signatureSvg(path: string, height = 70): Html {
  return html`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${SIG_W} ${SIG_H}" height="${height}">
    <path
      d="${inkOf(path.replace(/[^\d\s.ML-]/g, ''))}"
      fill="none"
      stroke="#000"
      stroke-width="4"
      stroke-linecap="round"
      stroke-linejoin="round"
    />
  </svg>`;
}

/** For a receipt printer: the command that prints a bitmap, with the signature as wide as the paper. */
export function signatureRaster(path: string, dots: number): number[] {
  const scale = dots / SIG_W;
  const rows = Math.round(SIG_H * scale);
  const perRow = dots / 8;
  const bitmap = new Uint8Array(rows * perRow);
  const pen = Math.max(1, Math.round(2 * scale));
  const mark = (x: number, y: number) => {
    for (let row = Math.max(0, y - pen); row <= Math.min(rows - 1, y + pen); row += 1) {
      for (let column = Math.max(0, x - pen); column <= Math.min(dots - 1, x + pen); column += 1) {
        const place = row * perRow + Math.floor(column / 8);
        // oxlint-disable-next-line no-bitwise
        bitmap[place] = (bitmap[place] ?? 0) | (0x80 >> (column % 8));
      }
    }
  };
  for (const stroke of parseSignature(path)) {
    const [start, ...rest] = stroke.map(([x, y]) => [Math.round(x * scale), Math.round(y * scale)] as const);
    if (!start) continue;
    mark(...start);
    let [x, y] = start;
    for (const [nextX, nextY] of rest) {
      const [right, down] = [nextX - x, nextY - y];
      const steps = Math.max(Math.abs(right), Math.abs(down), 1);
      // A point may lie so far outside that the way to it would never end.
      const [across, along] = [inSight(x, right, dots, pen), inSight(y, down, rows, pen)];
      const first = Math.max(1, Math.floor(Math.max(across.from, along.from) * steps));
      const last = steps > Number.MAX_SAFE_INTEGER ? 0 : Math.ceil(Math.min(across.to, along.to) * steps);
      for (let step = first; step <= last; step += 1) {
        mark(Math.round(x + (right * step) / steps), Math.round(y + (down * step) / steps));
      }
      [x, y] = [nextX, nextY];
    }
  }
  return [0x1d, 0x76, 0x30, 0, perRow % 256, Math.floor(perRow / 256), rows % 256, Math.floor(rows / 256), ...bitmap];
}

/** Between which shares of its way a pen may touch the paper, which is this large. */
function inSight(start: number, way: number, size: number, pen: number): { from: number; to: number } {
  const margin = pen + 1;
  if (way === 0) return start < -margin || start > size + margin ? { from: 1, to: 0 } : { from: 0, to: 1 };
  const [one, other] = [(-margin - start) / way, (size + margin - start) / way];
  return { from: Math.max(0, Math.min(one, other)), to: Math.min(1, Math.max(one, other)) };
}
