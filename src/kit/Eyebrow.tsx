import { linesOf, wholeWords, wordWidth } from './letters';
import { Text } from './Text';
import type { ThemeToken } from '@/kit/theme/tokens';

const SIZE = 10.5;

/** Capitals are wide. */
const CAPITALS = 1.3;

/** Its least width. Usual letters have room enough, except in a long row. */
export function eyebrowWidth(text: string, inLongRow = false): number {
  return CAPITALS * (inLongRow ? wordWidth : wholeWords)(text, SIZE);
}

/** The caption of a block. Callers write its text in capitals. */
export function Eyebrow({ children, color = 'color-text-subtle' }: { children: string; color?: ThemeToken }) {
  return (
    <Text size={SIZE} weight="bold" color={color} numberOfLines={linesOf(2)} style={{ letterSpacing: 0.6 }}>
      {children}
    </Text>
  );
}
