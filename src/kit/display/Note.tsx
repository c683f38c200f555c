import Lock from 'lucide-react-native/icons/lock';
import { View } from 'react-native';

import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';
import { TONE_TOKENS, type Tone } from '@/kit/theme/tones';

interface NoteProps {
  text: string;
  tone?: Tone;
  /** It tells why nothing can be changed. */
  locked?: boolean;
}

/** A tinted box with something to know. */
export function Note({ text, tone = 'warning', locked = false }: NoteProps) {
  const { fg, bg } = TONE_TOKENS[tone];
  const colors = useThemeColors();
  return (
    <View
      style={{
        flexDirection: 'row',
        gap: 8,
        paddingVertical: 10,
        paddingHorizontal: 12,
        borderRadius: 10,
        backgroundColor: colors[bg],
      }}
    >
      {locked && <Lock size={15} color={colors[fg]} />}
      <Text size={12.5} weight="medium" color={fg} style={{ flexShrink: 1 }}>
        {text}
      </Text>
    </View>
  );
}
