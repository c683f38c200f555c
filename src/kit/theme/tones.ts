import type { ThemeToken } from './tokens';

export type Tone = 'brand' | 'success' | 'danger' | 'warning' | 'info' | 'muted';

/** The text and background colours of each tone. */
export const TONE_TOKENS: Readonly<Record<Tone, { fg: ThemeToken; bg: ThemeToken }>> = {
  brand: { fg: 'color-brand-strong', bg: 'color-brand-soft' },
  success: { fg: 'color-success', bg: 'color-success-soft' },
  danger: { fg: 'color-danger', bg: 'color-danger-soft' },
  warning: { fg: 'color-warning', bg: 'color-warning-soft' },
  info: { fg: 'color-info', bg: 'color-info-soft' },
  muted: { fg: 'color-text-muted', bg: 'color-surface-muted' },
};

/** For changes: more is good, less is bad. */
export function changeTone(change: number): Tone {
  if (change === 0) return 'muted';
  return change > 0 ? 'success' : 'danger';
}
