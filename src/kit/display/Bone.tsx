import type { DimensionValue } from 'react-native';

import { useThemeColor } from '@/kit/theme/tokens';
import { Moving } from '@/platform/Moving';

const FAINT = { opacity: 0.5 };

interface BoneProps {
  width?: DimensionValue;
  height: number;
  radius?: number;
}

/** A pulsing block in the place of something that loads. */
export function Bone({ width = '100%', height, radius = 6 }: BoneProps) {
  const backgroundColor = useThemeColor('color-surface-muted');
  return <Moving endless from={FAINT} ms={800} style={{ width, height, borderRadius: radius, backgroundColor }} />;
}
