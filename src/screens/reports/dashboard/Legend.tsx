import { View } from 'react-native';

import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';

const SERIES = [
  ['Revenue', 'color-brand'],
  ['Expenses', 'color-danger'],
] as const;

/** The two curves of the chart. */
export function Legend() {
  const colors = useThemeColors();
  return (
    <View style={{ flexDirection: 'row', gap: 14 }}>
      {SERIES.map(([label, color]) => (
        <View key={label} style={{ flexDirection: 'row', alignItems: 'center', gap: 6 }}>
          <View style={{ width: 10, height: 10, borderRadius: 3, backgroundColor: colors[color] }} />
          <Text size={12} color="color-text-muted">
            {label}
          </Text>
        </View>
      ))}
    </View>
  );
}
