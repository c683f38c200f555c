import { View } from 'react-native';

import { useThemeColor } from '@/kit/theme/tokens';

import { Card } from './Card';
import { CardHead } from './CardHead';
import type { ChartSegment } from './chartModels';
import { Eyebrow } from '@/kit/Eyebrow';
import { Figure } from '@/kit/Figure';
import { Legend } from './Legend';

export interface SplitModel {
  title: string;
  total: string;
  segs: readonly ChartSegment[];
}

/** A bar of shares with its legend. */
export function SplitCard({ split }: { split: SplitModel }) {
  const track = useThemeColor('color-surface-muted');
  return (
    <Card gap={12}>
      <CardHead>
        <Eyebrow>{split.title}</Eyebrow>
        <Figure size={13} weight="bold">
          {split.total}
        </Figure>
      </CardHead>
      <View
        style={{
          flexDirection: 'row',
          gap: 2,
          height: 10,
          borderRadius: 5,
          overflow: 'hidden',
          backgroundColor: track,
        }}
      >
        {split.segs
          .filter(({ w }) => w > 0)
          .map(({ color, w }, index) => (
            <View key={index} style={{ flexShrink: 1, width: `${w}%`, backgroundColor: color }} />
          ))}
      </View>
      <Legend segs={split.segs} />
    </Card>
  );
}
