import { useColorScheme } from './colorScheme';

export const LIGHT = {
  'color-brand': '#15803d',
  'color-brand-strong': '#166534',
  'color-brand-soft': 'rgba(21,128,61,0.12)',
  'color-brand-muted': 'rgba(21,128,61,0.06)',
  'color-brand-contrast': '#ffffff',
  'color-accent': '#15803d',
  'color-accent-soft': 'rgba(21,128,61,0.10)',
  'color-success': '#16a37b',
  'color-success-soft': 'rgba(22,163,123,0.12)',
  'color-warning': '#d97706',
  'color-warning-soft': 'rgba(217,119,6,0.12)',
  'color-danger': '#f43f5e',
  'color-danger-soft': 'rgba(244,63,94,0.10)',
  'color-info': '#3b82f6',
  'color-info-soft': 'rgba(59,130,246,0.09)',
  'color-canvas': '#f0f0f8',
  'color-canvas-subtle': '#f8f8fc',
  'color-shell': '#f8f8fc',
  'color-surface': '#ffffff',
  'color-surface-raised': '#f4f4fa',
  'color-surface-muted': '#eeeef8',
  'color-surface-pressed': '#e8e8f4',
  'color-overlay': 'rgba(15,23,42,0.42)',
  'color-text': '#1a1a2e',
  'color-text-muted': '#7070a0',
  'color-text-subtle': '#a0a0c0',
  'color-text-disabled': '#b8b8d0',
  'color-text-inverse': '#ffffff',
  'color-border': 'rgba(0,0,0,0.07)',
  'color-border-strong': 'rgba(0,0,0,0.12)',
  'color-divider': 'rgba(0,0,0,0.06)',
  'color-input-bg': '#ffffff',
  'color-input-border': 'rgba(0,0,0,0.12)',
  'color-input-placeholder': '#a0a0c0',
} as const;

export type ThemeToken = keyof typeof LIGHT;
export type ThemeTokens = Readonly<Record<ThemeToken, string>>;

export const DARK: ThemeTokens = {
  'color-brand': '#16a34a',
  'color-brand-strong': '#4ade80',
  'color-brand-soft': 'rgba(34,197,94,0.16)',
  'color-brand-muted': 'rgba(34,197,94,0.10)',
  'color-brand-contrast': '#ffffff',
  'color-accent': '#16a34a',
  'color-accent-soft': 'rgba(34,197,94,0.16)',
  'color-success': '#117e61',
  'color-success-soft': 'rgba(17,126,97,0.20)',
  'color-warning': '#fbbf24',
  'color-warning-soft': 'rgba(251,191,36,0.12)',
  'color-danger': '#f43f5e',
  'color-danger-soft': 'rgba(244,63,94,0.14)',
  'color-info': '#60a5fa',
  'color-info-soft': 'rgba(96,165,250,0.12)',
  'color-canvas': '#0f0f13',
  'color-canvas-subtle': '#16161d',
  'color-shell': '#16161d',
  'color-surface': '#1a1a24',
  'color-surface-raised': '#202030',
  'color-surface-muted': '#252538',
  'color-surface-pressed': '#2d2d42',
  'color-overlay': 'rgba(0,0,0,0.68)',
  'color-text': '#f0f0f5',
  'color-text-muted': '#a6a6c2',
  'color-text-subtle': '#7a7a9a',
  'color-text-disabled': '#4a4a66',
  'color-text-inverse': '#111118',
  'color-border': 'rgba(255,255,255,0.07)',
  'color-border-strong': 'rgba(255,255,255,0.12)',
  'color-divider': 'rgba(255,255,255,0.07)',
  'color-input-bg': '#202030',
  'color-input-border': 'rgba(255,255,255,0.12)',
  'color-input-placeholder': '#5a5a7a',
};

export const TOKENS = { light: LIGHT, dark: DARK };

export function useThemeColors(): ThemeTokens {
  return TOKENS[useColorScheme()];
}

export function useThemeColor(token: ThemeToken): string {
  return useThemeColors()[token];
}
