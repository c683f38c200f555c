import { useState } from 'react';
import { View } from 'react-native';
import Svg, { Line, Path } from 'react-native-svg';

import { useThemeColor } from '@/kit/theme/tokens';

import { smoothPath, toPoints } from './chartPaths';

export interface ChartSeries {
  key: string;
  label: string;
  color: string;
  /** One for each x position. All series of a chart have the same number. */
  values: readonly number[];
  bold?: boolean;
}

const EDGE = 4;
const AREA = 'rgba(99,102,241,0.13)';

/**
 * The lines of a trend over their grid, as wide as there is room. The first series is drawn on top, with its area
 * filled.
 */
export function TrendPlot({ series, height }: { series: readonly ChartSeries[]; height: number }) {
  const border = useThemeColor('color-border');
  const [width, setWidth] = useState(0);
  const top = series.reduce((peak, { values }) => Math.max(peak, ...values), 0);
  const base = height - EDGE;
  const lines = (width > 0 && top > 0 ? series : []).map(({ key, color, bold, values }) => {
    const path = smoothPath(toPoints(values, top, width, height, EDGE));
    return { key, color, path, thickness: bold === true ? 2.6 : 2 };
  });
  const [first] = lines;
  return (
    <View style={{ flex: 1, height }} onLayout={(event) => setWidth(Math.round(event.nativeEvent.layout.width))}>
      <Svg width={Math.max(1, width)} height={height} style={{ position: 'absolute' }}>
        {[EDGE, height / 2, base].map((y) => (
          <Line key={y} x1={0} x2={width} y1={y} y2={y} stroke={border} strokeWidth={1} />
        ))}
        {first && first.path !== '' && <Path d={`${first.path} L${width} ${base} L0 ${base} Z`} fill={AREA} />}
        {[...lines].reverse().map(({ key, color, path, thickness }) => (
          <Path key={key} d={path} stroke={color} strokeWidth={thickness} strokeLinejoin="round" fill="none" />
        ))}
      </Svg>
    </View>
  );
}
