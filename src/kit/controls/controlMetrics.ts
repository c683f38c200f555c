import type { Palette } from '@/kit/theme/palette';
import { TYPEFACE } from '@/kit/theme/typeface';

/** For buttons drawn from the palette, of which there are none yet: `Button` has sizes of its own. */
export const BUTTON_SIZES = {
  sm: { height: 40, radius: 14, paddingX: 14, gap: 6, fontSize: 13, iconSize: 15 },
  md: { height: 50, radius: 16, paddingX: 18, gap: 7, fontSize: 15, iconSize: 18 },
  lg: { height: 54, radius: 18, paddingX: 20, gap: 8, fontSize: 15, iconSize: 20 },
} as const;

export const ICON_BUTTON_SIZES = {
  sm: { size: 36, radius: 12, icon: 18 },
  md: { size: 40, radius: 14, icon: 20 },
  lg: { size: 44, radius: 15, icon: 22 },
} as const;

export const CHIP_SIZE = { height: 34, radius: 16, paddingX: 13, gap: 6, fontSize: 12.5, dot: 7 } as const;
export const SEGMENT_SIZE = { height: 44, radius: 14, fontSize: 13 } as const;
export const SELECTABLE_CELL_SIZE = { height: 50, radius: 15, fontSize: 15 } as const;

/** The typeface of all labels on controls. */
export const LABEL_FONT = TYPEFACE.bold;

interface ControlColors {
  background: string;
  foreground: string;
  borderColor?: string;
  borderWidth: number;
  borderStyle?: 'dashed';
}

type ButtonCase = 'primary' | 'secondary' | 'ghost' | 'danger' | 'dashed';

export function resolveButtonColors(variant: ButtonCase, colors: Palette): ControlColors {
  return {
    primary: { background: colors.brand, foreground: colors.brandContrast, borderWidth: 0 },
    secondary: { background: colors.surfaceMuted, foreground: colors.text, borderWidth: 0 },
    ghost: { background: 'transparent', foreground: colors.brand, borderWidth: 0 },
    danger: { background: colors.danger, foreground: colors.onDanger, borderWidth: 0 },
    dashed: {
      background: 'transparent',
      foreground: colors.brand,
      borderWidth: 1,
      borderColor: colors.brandBorder,
      borderStyle: 'dashed' as const,
    },
  }[variant];
}

type IconButtonCase = 'surface' | 'ghost' | 'brand' | 'bar';

export function resolveIconButtonColors(variant: IconButtonCase, colors: Palette): ControlColors {
  return {
    surface: { background: colors.surface, foreground: colors.text, borderWidth: 1, borderColor: colors.border },
    ghost: { background: 'transparent', foreground: colors.text, borderWidth: 0 },
    brand: { background: colors.brand, foreground: colors.brandContrast, borderWidth: 0 },
    bar: { background: colors.bar, foreground: colors.onBar, borderWidth: 0 },
  }[variant];
}

export function resolveSegmentColors(selected: boolean, colors: Palette): ControlColors {
  return selected
    ? { background: colors.control, foreground: colors.onControl, borderWidth: 0 }
    : { background: colors.surface, foreground: colors.text, borderWidth: 1, borderColor: colors.border };
}

export function resolveSelectableCellColors(selected: boolean, colors: Palette): ControlColors {
  return {
    background: selected ? colors.brandSoft : colors.surface,
    foreground: colors.text,
    borderWidth: 1,
    borderColor: selected ? colors.brand : colors.border,
  };
}

export type ChipTone = 'neutral' | 'danger' | 'warning' | 'success';

export interface ChipColors extends ControlColors {
  borderColor: string;
  dot: string;
  badge: string;
  badgeText: string;
}

interface ChipCase {
  selected: boolean;
  tone?: ChipTone;
  /** Replaces the tone's accent colour. */
  tint?: string;
  solidActive?: boolean;
}

export function resolveChipColors(
  { selected, tone = 'neutral', tint, solidActive = false }: ChipCase,
  colors: Palette,
): ChipColors {
  const { fill, border, label, accent } = {
    neutral: { fill: colors.surface, border: colors.border, label: colors.textMuted, accent: colors.brand },
    danger: { fill: colors.dangerSoft, border: colors.dangerBorder, label: colors.danger, accent: colors.danger },
    warning: { fill: colors.warningSoft, border: colors.warningBorder, label: colors.warning, accent: colors.warning },
    success: { fill: colors.successSoft, border: colors.successBorder, label: colors.success, accent: colors.success },
  }[tone];
  const dot = tint ?? accent;

  if (!selected) {
    const strong = tone === 'neutral' ? colors.text : label;
    return {
      background: fill,
      foreground: solidActive ? strong : colors.textMuted,
      borderWidth: 1,
      borderColor: border,
      dot,
      badge: colors.chipBadgeIdle,
      badgeText: label,
    };
  }
  if (solidActive) {
    return {
      background: colors.brand,
      foreground: colors.brandContrast,
      borderWidth: 1,
      borderColor: colors.brand,
      dot: colors.brandContrast,
      badge: colors.chipBadgeActive,
      badgeText: colors.brandContrast,
    };
  }
  return {
    background: colors.brandSoft,
    foreground: colors.text,
    borderWidth: 1,
    borderColor: dot,
    dot,
    badge: colors.chipBadgeActive,
    badgeText: colors.text,
  };
}
