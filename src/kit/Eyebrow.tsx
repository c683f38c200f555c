import { linesOf, wholeWords } from './letters';
import { Text } from './Text';
import type { ThemeToken } from '@/kit/theme/tokens';

const SIZE = 10.5;

/** Its least width: capitals are wide. */
export function eyebrowWidth(text: string): number {
  return 1.3 * wholeWords(text, SIZE);
}

/** The caption of a block. Callers write its text in capitals. */
export function Eyebrow({ children, color = 'color-text-subtle' }: { children: string; color?: ThemeToken }) {
  return (
    <Text size={SIZE} weight="bold" color={color} numberOfLines={linesOf(1)} style={{ letterSpacing: 0.6 }}>
      {children}
    </Text>
  );
}
