import { View } from 'react-native';

import type { IconType } from '@/kit/IconType';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';
import { TONE_TOKENS, type Tone } from '@/kit/theme/tones';

interface PillProps {
  icon?: IconType;
  label: string;
  tone: Tone;
}

/** A small label in the colours of its tone. */
export function Pill({ icon: Icon, label, tone }: PillProps) {
  const colors = useThemeColors();
  const { fg, bg } = TONE_TOKENS[tone];
  return (
    <View
      style={{
        alignSelf: 'flex-start',
        flexDirection: 'row',
        alignItems: 'center',
        gap: 4,
        paddingHorizontal: 8,
        paddingVertical: 2,
        borderRadius: 999,
        backgroundColor: colors[bg],
      }}
    >
      {Icon && <Icon size={12} color={colors[fg]} />}
      <Text size={10.5} weight="semibold" color={fg} numberOfLines={1}>
        {label}
      </Text>
    </View>
  );
}
