import { View } from 'react-native';

import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';
import { TONE_TOKENS, type Tone } from '@/kit/theme/tones';

/** A small label in the colours of its tone. */
export function Pill({ label, tone }: { label: string; tone: Tone }) {
  const colors = useThemeColors();
  const { fg, bg } = TONE_TOKENS[tone];
  return (
    <View
      style={{
        alignSelf: 'flex-start',
        paddingHorizontal: 8,
        paddingVertical: 2,
        borderRadius: 999,
        backgroundColor: colors[bg],
      }}
    >
      <Text size={10.5} weight="semibold" color={fg} numberOfLines={1}>
        {label}
      </Text>
    </View>
  );
}
