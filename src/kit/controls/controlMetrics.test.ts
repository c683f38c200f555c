import { expect, test } from 'vitest';

import type { Palette } from '@/kit/theme/palette';

import { resolveChipColors, resolveSegmentColors } from './controlMetrics';

/** Every colour is its own name. */
const names = new Proxy({} as Palette, { get: (_, name) => name });

test.each([
  [{ selected: false }, 'surface', 'border', 'textMuted', 'brand', 'chipBadgeIdle', 'textMuted'],
  [{ selected: false, solidActive: true }, 'surface', 'border', 'text', 'brand', 'chipBadgeIdle', 'textMuted'],
  [
    { selected: false, solidActive: true, tone: 'danger' },
    'dangerSoft',
    'dangerBorder',
    'danger',
    'danger',
    'chipBadgeIdle',
    'danger',
  ],
  [{ selected: true, tone: 'danger' }, 'brandSoft', 'danger', 'text', 'danger', 'chipBadgeActive', 'text'],
  [{ selected: true, tone: 'danger', tint: 'plum' }, 'brandSoft', 'plum', 'text', 'plum', 'chipBadgeActive', 'text'],
  [
    { selected: true, tone: 'danger', solidActive: true },
    'brand',
    'brand',
    'brandContrast',
    'brandContrast',
    'chipBadgeActive',
    'brandContrast',
  ],
] as const)('chip %o', (chip, background, borderColor, foreground, dot, badge, badgeText) => {
  expect(resolveChipColors(chip, names)).toEqual({
    background,
    borderColor,
    borderWidth: 1,
    foreground,
    dot,
    badge,
    badgeText,
  });
});

test.each([
  [true, { background: 'control', foreground: 'onControl', borderWidth: 0 }],
  [false, { background: 'surface', foreground: 'text', borderWidth: 1, borderColor: 'border' }],
])('segment, selected: %s', (selected, look) => {
  expect(resolveSegmentColors(selected, names)).toEqual(look);
});
