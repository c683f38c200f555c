import { View } from 'react-native';

import type { IconType } from '@/kit/IconType';
import { useThemeColors } from '@/kit/theme/tokens';
import { TONE_TOKENS, type Tone } from '@/kit/theme/tones';

interface IconTileProps {
  icon: IconType;
  tone: Tone;
  size: number;
  /** Without a corner radius, the tile is round. */
  radius?: number;
}

/** An icon on the soft background of its tone. */
export function IconTile({ icon: Icon, tone, size, radius }: IconTileProps) {
  const colors = useThemeColors();
  const { fg, bg } = TONE_TOKENS[tone];
  return (
    <View
      style={{
        width: size,
        height: size,
        alignItems: 'center',
        justifyContent: 'center',
        borderRadius: radius ?? size / 2,
        backgroundColor: colors[bg],
      }}
    >
      <Icon size={size / 2} color={colors[fg]} />
    </View>
  );
}
