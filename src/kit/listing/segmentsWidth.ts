import { PixelRatio } from 'react-native';

import { fmt } from '@/rules/fmt';

import type { SegmentOption } from './SegmentOption';

/** An estimate of the width that inline segments need, so that they leave the rest of the line to others. */
export function segmentsWidth(options: readonly SegmentOption[]): number {
  const gaps = 6 + 3 * (options.length - 1);
  return Math.ceil(options.reduce((width, option) => width + segmentContentWidth(option) + 24, gaps));
}

export function segmentContentWidth({ label, dot, count }: SegmentOption): number {
  const badge = isCount(count) ? 18 + 7 * fmt.count(count).length + 6 : 0;
  return (8 * label.length + (dot ? 12 : 0) + badge) * PixelRatio.getFontScale();
}

/** A count that arrived as something else than a number shows no badge. */
export function isCount(count: number | undefined): count is number {
  return typeof count === 'number' && !Number.isNaN(count);
}
