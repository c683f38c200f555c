import type { DimensionValue } from 'react-native';

import { Moving } from '@/platform/Moving';

const FAINT = { opacity: 0.5 };
/** Darker than a light ground and lighter than a dark one, whether that of a card or of the page. */
const SHADE = 'rgba(112,112,160,0.18)';

interface BoneProps {
  width?: DimensionValue;
  height: number;
  radius?: number;
}

/** A pulsing block in the place of something that loads. */
export function Bone({ width = '100%', height, radius = 6 }: BoneProps) {
  return (
    <Moving endless from={FAINT} ms={800} style={{ width, height, borderRadius: radius, backgroundColor: SHADE }} />
  );
}
