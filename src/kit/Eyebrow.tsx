import { linesOf } from './letters';
import { Text } from './Text';
import type { ThemeToken } from '@/kit/theme/tokens';

/** The caption of a block. Callers write its text in capitals. */
export function Eyebrow({ children, color = 'color-text-subtle' }: { children: string; color?: ThemeToken }) {
  return (
    <Text size={10.5} weight="bold" color={color} numberOfLines={linesOf(1)} style={{ letterSpacing: 0.6 }}>
      {children}
    </Text>
  );
}
