import Lock from 'lucide-react-native/icons/lock';
import type { ReactNode } from 'react';
import { View } from 'react-native';

import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';
import { TONE_TOKENS, type Tone } from '@/kit/theme/tones';

interface NoteProps {
  text: ReactNode;
  tone?: Tone;
  /** Says why nothing can be changed. */
  locked?: boolean;
  /** What to do about it. */
  action?: { label: string; onPress: () => void };
}

/** A tinted box with a piece of information. */
export function Note({ text, tone = 'warning', locked = false, action }: NoteProps) {
  const { fg, bg } = TONE_TOKENS[tone];
  const colors = useThemeColors();
  return (
    <View
      style={{
        flexDirection: 'row',
        alignItems: 'center',
        gap: 8,
        paddingVertical: 10,
        paddingHorizontal: 12,
        borderRadius: 10,
        backgroundColor: colors[bg],
      }}
    >
      {locked && <Lock size={15} color={colors[fg]} />}
      <Text size={12.5} weight="medium" color={fg} style={{ flexShrink: 1, flexGrow: action ? 1 : 0, minWidth: 0 }}>
        {text}
      </Text>
      {action && (
        <Tappable hitSlop={14} onPress={action.onPress}>
          <Text size={12.5} weight="bold" color={fg}>
            {action.label}
          </Text>
        </Tappable>
      )}
    </View>
  );
}
