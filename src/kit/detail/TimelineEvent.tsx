import { View } from 'react-native';

import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';

interface TimelineEventProps {
  title: string;
  text: string;
  /** Without a time, it is still to come. */
  dot?: 'color-brand' | 'color-success' | 'color-danger';
}

export function TimelineEvent({ title, text, dot }: TimelineEventProps) {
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
        <Text size={12.5} weight="semibold" color={dot ? 'color-text' : 'color-text-muted'}>
          {title}
        </Text>
        <Text size={11.5} color="color-text-muted">
          {text}
        </Text>
      </View>
    </View>
  );
}
