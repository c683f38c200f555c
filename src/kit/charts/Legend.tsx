import { View } from 'react-native';

import { Text } from '@/kit/Text';

import type { ChartSegment } from './chartModels';
import { Figure } from './Figure';

/** Names every segment, also those too small to be drawn. */
export function Legend({ segs }: { segs: readonly ChartSegment[] }) {
  return (
    <View style={{ gap: 8 }}>
      {segs.map(({ label, color, value, pct }) => (
        <View key={label} style={{ flexDirection: 'row', alignItems: 'center', gap: 8 }}>
          <View style={{ width: 9, height: 9, borderRadius: 5, backgroundColor: color }} />
          <Text size={12.5} color="color-text-muted" numberOfLines={1} style={{ flex: 1 }}>
            {label}
          </Text>
          <Figure size={12.5} weight="semibold">
            {value}
          </Figure>
          <Text size={11} color="color-text-subtle" numberOfLines={1} style={{ width: 40, textAlign: 'right' }}>
            {pct}
          </Text>
        </View>
      ))}
    </View>
  );
}
