import { View } from 'react-native';

import { Text } from '@/kit/Text';
import { useThemeColors, type ThemeToken } from '@/kit/theme/tokens';

interface TimelineEventProps {
  title: string;
  text: string;
  /** Without a time, it is still to come. */
  dot?: 'color-brand' | 'color-success' | 'color-danger';
  /** The colour of the title, where the dot doesn't say it all. */
  ink?: ThemeToken;
}

export function TimelineEvent({ title, text, dot, ink = dot ? 'color-text' : 'color-text-muted' }: TimelineEventProps) {
  const colors = useThemeColors();
  return (
    <View accessible style={{ flexDirection: 'row', gap: 10 }}>
      <View
        style={{
          width: 9,
          height: 9,
          marginTop: 5,
          borderRadius: 5,
          borderWidth: dot ? 0 : 1.5,
          borderColor: colors['color-text-subtle'],
          backgroundColor: dot ? colors[dot] : 'transparent',
        }}
      />
      <View style={{ flex: 1 }}>
        <Text size={12.5} weight="semibold" color={ink}>
          {title}
        </Text>
        <Text size={11.5} color="color-text-muted">
          {text}
        </Text>
      </View>
    </View>
  );
}
