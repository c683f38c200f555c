import { View } from 'react-native';

import { linesOf, wholeWords } from '@/kit/letters';
import { Text } from '@/kit/Text';

import type { ChartSegment } from './chartModels';
import { Figure } from '@/kit/Figure';

const ROW = { flexDirection: 'row', alignItems: 'center', columnGap: 8 } as const;

/**
 * On a narrow phone the share wraps below an amount of many millions. The share may shrink because Android ignores the
 * basis of the name if that is the only one to grow and shrink.
 */
const AMOUNT = {
  flexShrink: 1,
  flexWrap: 'wrap',
  minWidth: 128,
  marginLeft: 'auto',
  justifyContent: 'flex-end',
} as const;

/** Names every segment, also those too small to be drawn. */
export function Legend({ segs }: { segs: readonly ChartSegment[] }) {
  return (
    <View style={{ gap: 8 }}>
      {segs.map(({ label, color, value, pct }, index) => (
        <View key={index} accessible style={[ROW, { flexWrap: 'wrap' }]}>
          <View style={[ROW, { flexGrow: 1, flexShrink: 1, flexBasis: Math.max(110, 17 + wholeWords(label, 12.5)) }]}>
            <View style={{ width: 9, height: 9, borderRadius: 5, backgroundColor: color }} />
            <Text size={12.5} color="color-text-muted" numberOfLines={linesOf(2)} style={{ flex: 1, minWidth: 0 }}>
              {label}
            </Text>
          </View>
          <View style={[ROW, AMOUNT]}>
            <Figure size={12.5} weight="semibold">
              {value}
            </Figure>
            <Text size={11} color="color-text-subtle" numberOfLines={1} style={{ minWidth: 40, textAlign: 'right' }}>
              {pct}
            </Text>
          </View>
        </View>
      ))}
    </View>
  );
}
