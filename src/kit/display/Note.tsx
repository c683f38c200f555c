import { View } from 'react-native';

import { Text } from '@/kit/Text';
import { useThemeColor } from '@/kit/theme/tokens';
import { TONE_TOKENS, type Tone } from '@/kit/theme/tones';

/** A tinted box with something to know. */
export function Note({ text, tone = 'warning' }: { text: string; tone?: Tone }) {
  const { fg, bg } = TONE_TOKENS[tone];
  const backgroundColor = useThemeColor(bg);
  return (
    <View style={{ paddingVertical: 10, paddingHorizontal: 12, borderRadius: 10, backgroundColor }}>
      <Text size={12.5} weight="medium" color={fg}>
        {text}
      </Text>
    </View>
  );
}
