import { View } from 'react-native';

import { eyebrowWidth } from '@/kit/Eyebrow';
import { FittingFigure } from '@/kit/FittingFigure';
import { linesOf } from '@/kit/letters';
import { Text } from '@/kit/Text';

/** A row of equal cells, each a label over its value. */
export function CellGrid({ cells }: { cells: readonly { l: string; v: string }[] }) {
  return (
    <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: 8 }}>
      {cells.map(({ l, v }) => (
        <View key={l} style={{ flex: 1, minWidth: eyebrowWidth(l) }}>
          <Text size={9.5} color="color-text-subtle" numberOfLines={linesOf(1)}>
            {l}
          </Text>
          <FittingFigure size={12} color="color-text-muted">
            {v}
          </FittingFigure>
        </View>
      ))}
    </View>
  );
}
