import type { DimensionValue } from 'react-native';
import Animated from 'react-native-reanimated';

import { useThemeColor } from '@/kit/theme/tokens';

const PULSE = {
  animationName: { from: { opacity: 0.5 }, to: { opacity: 1 } },
  animationDuration: 800,
  animationTimingFunction: 'ease-in-out',
  animationIterationCount: 'infinite',
  animationDirection: 'alternate',
} as const;

interface BoneProps {
  width?: DimensionValue;
  height: number;
  radius?: number;
}

/** A pulsing block in the place of something that loads. */
export function Bone({ width = '100%', height, radius = 6 }: BoneProps) {
  const backgroundColor = useThemeColor('color-surface-muted');
  return <Animated.View style={[{ width, height, borderRadius: radius, backgroundColor }, PULSE]} />;
}
