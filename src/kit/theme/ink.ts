import { useColorScheme } from './colorScheme';

/** Colours that are too faint for text, with the ones that text is drawn in instead. */
const INK: Readonly<Record<'light' | 'dark', Readonly<Record<string, string>>>> = {
  light: {
    '#15803d': '#106830',
    '#16a37b': '#09684d',
    '#d97706': '#8a4900',
    '#f43f5e': '#b4153a',
    '#3b82f6': '#1b56c4',
    '#f97316': '#9c3e00',
    '#7070a0': '#5f5f8c',
    '#a0a0c0': '#65658f',
    '#adadbf': '#65658f',
  },
  dark: {
    '#16a34a': '#2dc264',
    '#117e61': '#34c793',
    '#f43f5e': '#ff877c',
    '#ff6b5c': '#ff877c',
    '#7a7a9a': '#9090b0',
    '#5a5a7a': '#9090b0',
  },
};

/** Colours that are too light behind white text, with deeper ones of the same hue. */
const UNDER_WHITE: Readonly<Record<string, string>> = {
  '#16a34a': '#15803d',
  '#4ade80': '#166534',
  '#16a37b': '#117e61',
  '#f43f5e': '#e11d48',
  '#d97706': '#b45309',
  '#fbbf24': '#b45309',
};

/** The colour of text that uses a colour of the theme. Fills, dots, icons and borders use the original. */
export function useInk(color: string): string {
  return INK[useColorScheme()][color] ?? color;
}

/** The fill of a control with white text. */
export function underWhite(fill: string): string {
  return UNDER_WHITE[fill] ?? fill;
}
