import { View } from 'react-native';

import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';
import { TONE_TOKENS } from '@/kit/theme/tones';

const TONES = ['warning', 'success', 'info'] as const;

interface LevelBadgeProps {
  name: string;
  code: string | null;
  isDefault: boolean;
  /** The position in its list: neighbours get different colours. */
  place: number;
}

/** The short name of a price level. */
export function LevelBadge({ name, code, isDefault, place }: LevelBadgeProps) {
  const colors = useThemeColors();
  const { fg, bg } = TONE_TOKENS[isDefault ? 'brand' : (TONES[place % TONES.length] ?? 'info')];
  return (
    <View
      aria-hidden
      style={{ minWidth: 38, alignItems: 'center', padding: 5, borderRadius: 7, backgroundColor: colors[bg] }}
    >
      <Text size={10.5} weight="bold" color={fg} numberOfLines={1}>
        {(code ?? name.slice(0, 3)).toUpperCase()}
      </Text>
    </View>
  );
}
