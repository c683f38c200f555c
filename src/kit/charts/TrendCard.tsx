import { PixelRatio, View } from 'react-native';

import { Bone } from '@/kit/display/Bone';
import { Segments } from '@/kit/listing/Segments';
import { Text } from '@/kit/Text';
import { useThemeColor } from '@/kit/theme/tokens';

import { Card } from './Card';
import { CardHead } from './CardHead';
import type { ChartChip } from './chartModels';
import { Eyebrow } from '@/kit/Eyebrow';
import { Figure } from '@/kit/Figure';
import { FittingFigure } from '@/kit/FittingFigure';
import { TrendPlot, type ChartSeries } from './TrendPlot';

export interface TrendChartModel {
  /** The ways in which the values can be grouped. */
  groups: readonly ChartChip[];
  series: readonly ChartSeries[];
  xs: readonly string[];
  /** From top to bottom. */
  ys: readonly string[];
  peak: string;
  loading?: boolean;
  /** Shown in place of the chart. */
  empty?: string;
}

interface TrendCardProps {
  chart: TrendChartModel;
  tablet?: boolean;
  fill?: boolean;
}

export function TrendCard({ chart, tablet = false, fill }: TrendCardProps) {
  const muted = useThemeColor('color-surface-muted');
  const plotHeight = tablet ? 150 : 130;
  return (
    <Card fill={fill}>
      <CardHead>
        <Eyebrow color={tablet ? 'color-brand' : undefined}>{tablet ? 'REVENUE OVER TIME' : 'REVENUE TREND'}</Eyebrow>
        <View style={{ width: 204 * PixelRatio.getFontScale(), maxWidth: '100%' }}>
          <Segments
            label="Group by"
            options={chart.groups}
            value={chart.groups.find(({ on }) => on)?.key ?? ''}
            onChange={(key) => chart.groups.find((group) => group.key === key)?.onPress()}
          />
        </View>
      </CardHead>
      {chart.loading ? (
        <Bone height={plotHeight + 84} />
      ) : chart.empty ? (
        <View
          style={{ minHeight: 72, justifyContent: 'center', padding: 12, borderRadius: 10, backgroundColor: muted }}
        >
          <Text size={12.5} color="color-text-muted" style={{ textAlign: 'center' }}>
            {chart.empty}
          </Text>
        </View>
      ) : (
        <TrendBody chart={chart} tablet={tablet} plotHeight={plotHeight} />
      )}
    </Card>
  );
}

const Y_LABELS = 48;
const Y_GAP = 8;

interface TrendBodyProps {
  chart: TrendChartModel;
  tablet: boolean;
  plotHeight: number;
}

function TrendBody({ chart, tablet, plotHeight }: TrendBodyProps) {
  return (
    <>
      <Text size={11.5} color="color-text-muted">
        Peak {chart.peak}
      </Text>
      <View style={{ flexDirection: 'row', gap: Y_GAP }}>
        {tablet && (
          <View style={{ width: Y_LABELS, height: plotHeight, justifyContent: 'space-between' }}>
            {chart.ys.map((label, index) => (
              <FittingFigure key={index} size={10} color="color-text-subtle" style={{ textAlign: 'right' }}>
                {label}
              </FittingFigure>
            ))}
          </View>
        )}
        <TrendPlot series={chart.series} height={plotHeight} />
      </View>
      <View
        style={{ flexDirection: 'row', justifyContent: 'space-between', paddingLeft: tablet ? Y_LABELS + Y_GAP : 0 }}
      >
        {chart.xs.map((label, index) => (
          <Figure key={index} size={10} color="color-text-subtle">
            {label}
          </Figure>
        ))}
      </View>
      <View
        style={{
          flexDirection: 'row',
          flexWrap: 'wrap',
          justifyContent: tablet ? 'center' : 'flex-start',
          columnGap: 16,
          rowGap: 4,
        }}
      >
        {chart.series.map(({ key, label, color }) => (
          <View key={key} style={{ flexDirection: 'row', alignItems: 'center', gap: 6 }}>
            <View style={{ width: 8, height: 8, borderRadius: 4, backgroundColor: color }} />
            <Text size={11.5} color="color-text-muted">
              {label}
            </Text>
          </View>
        ))}
      </View>
    </>
  );
}
