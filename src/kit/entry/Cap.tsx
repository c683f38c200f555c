import { linesOf } from '@/kit/letters';
import { Text } from '@/kit/Text';

/** The small capitals over a figure or a field of a line. */
export function Cap({ children }: { children: string }) {
  return (
    <Text
      size={10}
      weight="semibold"
      color="color-text-muted"
      numberOfLines={linesOf(1)}
      style={{ letterSpacing: 0.2 }}
    >
      {children}
    </Text>
  );
}
