import { memo, useId, useState, type PropsWithChildren } from 'react';
import { View } from 'react-native';
import Svg, { Defs, Line, LinearGradient, Path, Stop } from 'react-native-svg';

import type { DashboardModel } from '@/client/reports/dashboard';
import { smoothPath, toPoints } from '@/kit/charts/chartPaths';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';

import { dayLabels } from './chartDays';

const HEIGHT = 190;
const GRID = [0.2, 0.4, 0.6, 0.8];

/** The revenue of each day over its expenses. It is drawn again only for other days or another width. */
export const RevenueChart = memo(function RevenueChart({ points }: { points: DashboardModel['chart'] }) {
  const isQuiet = points.every(({ revenue, expenses }) => revenue === 0 && expenses === 0);
  const nothing = isQuiet && (
    <Text size={13} color="color-text-muted" style={{ textAlign: 'center' }}>
      No sales in this period yet
    </Text>
  );
  if (points.length === 0) return <View style={{ height: 150, justifyContent: 'center' }}>{nothing}</View>;
  return (
    <View style={{ gap: 8 }}>
      <Curves revenue={points.map((day) => day.revenue)} expenses={points.map((day) => day.expenses)}>
        {nothing}
      </Curves>
      <View aria-hidden style={{ flexDirection: 'row', justifyContent: 'space-between' }}>
        {dayLabels(points.map(({ period }) => period)).map((label) => (
          <Text key={label} size={10.5} color="color-text-subtle" maxFontSizeMultiplier={1.1}>
            {label}
          </Text>
        ))}
      </View>
    </View>
  );
});

interface CurvesProps extends PropsWithChildren {
  revenue: readonly number[];
  expenses: readonly number[];
}

function Curves({ revenue, expenses, children }: CurvesProps) {
  const colors = useThemeColors();
  const fill = useId();
  const [width, setWidth] = useState(0);
  const peak = Math.max(1, ...revenue, ...expenses);
  const curve = (values: readonly number[]) => smoothPath(toPoints(values, peak, width, HEIGHT));
  const line = { fill: 'none', strokeLinejoin: 'round', strokeLinecap: 'round' } as const;
  return (
    <View
      role="img"
      accessibilityLabel="Revenue and expenses by day"
      onLayout={({ nativeEvent }) => setWidth(Math.round(nativeEvent.layout.width))}
      style={{ height: HEIGHT, justifyContent: 'center' }}
    >
      {width > 0 && (
        <Svg width={width} height={HEIGHT} style={{ position: 'absolute' }}>
          <Defs>
            <LinearGradient id={fill} x1={0} y1={0} x2={0} y2={1}>
              <Stop offset={0} stopColor={colors['color-brand']} stopOpacity={0.28} />
              <Stop offset={1} stopColor={colors['color-brand']} stopOpacity={0} />
            </LinearGradient>
          </Defs>
          {GRID.map((share) => (
            <Line
              key={share}
              x1={0}
              x2={width}
              y1={HEIGHT * share}
              y2={HEIGHT * share}
              stroke={colors['color-border']}
              strokeWidth={1}
            />
          ))}
          <Path d={`${curve(revenue)} L${width} ${HEIGHT} L0 ${HEIGHT} Z`} fill={`url(#${fill})`} />
          <Path {...line} d={curve(revenue)} stroke={colors['color-brand']} strokeWidth={2.5} />
          <Path {...line} d={curve(expenses)} stroke={colors['color-danger']} strokeWidth={2} />
        </Svg>
      )}
      {children}
    </View>
  );
}
