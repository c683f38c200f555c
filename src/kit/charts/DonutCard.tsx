import { View } from 'react-native';
import Svg, { Circle, G } from 'react-native-svg';

import { useThemeColor } from '@/kit/theme/tokens';

import { Card } from './Card';
import type { ChartSegment } from './chartModels';
import { donutArcs, RING_LENGTH, RING_RADIUS } from './donutArcs';
import { Eyebrow } from '@/kit/Eyebrow';
import { FittingFigure } from '@/kit/FittingFigure';
import { Legend } from './Legend';

export interface DonutModel {
  /** Shown in the hole of the ring. */
  total: string;
  segs: readonly ChartSegment[];
}

interface DonutCardProps {
  donut: DonutModel;
  title?: string;
  fill?: boolean;
}

/** Room for a name, an amount of many millions and its share on one line. */
const LEGEND_WIDTH = 280;
const RING = { cx: 50, cy: 50, r: RING_RADIUS, strokeWidth: 15, fill: 'none' } as const;

export function DonutCard({ donut, title = 'PAYMENT METHODS BREAKDOWN', fill }: DonutCardProps) {
  const track = useThemeColor('color-surface-muted');
  return (
    <Card fill={fill} gap={12}>
      <Eyebrow>{title}</Eyebrow>
      {/* On a phone the legend has no room beside the ring. */}
      <View
        style={{
          flexGrow: 1,
          flexDirection: 'row',
          flexWrap: 'wrap',
          alignItems: 'center',
          justifyContent: 'center',
          gap: 16,
        }}
      >
        <View style={{ width: 150, height: 150, alignItems: 'center', justifyContent: 'center' }}>
          <Svg width={150} height={150} viewBox="0 0 100 100" style={{ position: 'absolute' }}>
            <G rotation={-90} origin="50, 50">
              <Circle {...RING} stroke={track} />
              {donutArcs(donut.segs).map(({ color, start, length }, index) => (
                <Circle
                  key={index}
                  {...RING}
                  stroke={color}
                  strokeDasharray={[length, RING_LENGTH]}
                  strokeDashoffset={-start}
                />
              ))}
            </G>
          </Svg>
          <View style={{ width: 92 }}>
            <FittingFigure size={14} weight="bold" style={{ textAlign: 'center' }}>
              {donut.total}
            </FittingFigure>
          </View>
        </View>
        <View style={{ flex: 1, minWidth: LEGEND_WIDTH }}>
          <Legend segs={donut.segs} />
        </View>
      </View>
    </Card>
  );
}
