import { View } from 'react-native';

import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';

import { TABLE_LINE, tableColumn } from './tableColumn';

interface ColumnHead {
  /** The label. Unique within the table. */
  l: string;
  /** A fixed width; the other columns share the rest. */
  w?: number;
  right?: boolean;
}

export function HeadRow({ cols }: { cols: readonly ColumnHead[] }) {
  const colors = useThemeColors();
  return (
    <View
      accessible
      style={[
        TABLE_LINE,
        {
          minHeight: 34,
          borderBottomWidth: 1,
          borderBottomColor: colors['color-border'],
          backgroundColor: colors['color-surface-muted'],
        },
      ]}
    >
      {cols.map(({ l, w, right }) => (
        <Text
          key={l}
          size={10.5}
          weight="bold"
          color="color-text-muted"
          numberOfLines={1}
          style={tableColumn(w, right)}
        >
          {l}
        </Text>
      ))}
    </View>
  );
}
