import { expect, test } from 'vitest';

import type { Palette } from '@/kit/theme/palette';

import { resolveChipColors } from './controlMetrics';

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
