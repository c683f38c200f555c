import { View, type DimensionValue } from 'react-native';

import { linesOf, wholeWords } from '@/kit/letters';
import { Text } from '@/kit/Text';

interface FactProps {
  l: string;
  v: string | null;
  /** A line below the value. */
  more?: string | null;
  /** Marks that line as a warning. */
  bad?: boolean;
  width?: DimensionValue;
}

/** One of the facts at the top of a record's page. It takes half of the row. */
export function Fact({ l, v, more, bad = false, width = '50%' }: FactProps) {
  return (
    <View accessible style={{ width, minWidth: wholeWords('12/31/2026', 13) + 2 * 8, paddingHorizontal: 8 }}>
      <Text size={11} color="color-text-muted">
        {l}
      </Text>
      <Text size={13} weight="semibold" numberOfLines={linesOf(4)}>
        {v || '—'}
      </Text>
      {more && (
        <Text
          size={11.5}
          weight={bad ? 'bold' : undefined}
          color={bad ? 'color-danger' : 'color-text-muted'}
          numberOfLines={linesOf(2)}
        >
          {more}
        </Text>
      )}
    </View>
  );
}
