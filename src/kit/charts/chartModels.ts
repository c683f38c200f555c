import type { ThemeTokens } from '@/kit/theme/tokens';

export type FigureTone = 'ok' | 'warn' | 'bad' | 'muted';

export interface CardFigure {
  /** Unique within a card. */
  label: string;
  value: string;
  sub?: string;
  fg?: FigureTone;
  /** Larger than the others in its row. */
  large?: boolean;
}

export interface ChartChip {
  key: string;
  label: string;
  on: boolean;
  onPress: () => void;
}

export interface ChartSegment {
  label: string;
  color: string;
  /** The share of the whole in percent. */
  w: number;
  value: string;
  pct: string;
}

const FIGURE_TOKENS = {
  ok: 'color-success',
  warn: 'color-warning',
  bad: 'color-danger',
  muted: 'color-text-subtle',
} as const;

export function fgColor(colors: ThemeTokens, tone?: FigureTone): string {
  return colors[tone ? FIGURE_TOKENS[tone] : 'color-text'];
}
