import { View } from 'react-native';

import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';

/** Marks what is not booked yet. */
export function DraftPill() {
  const colors = useThemeColors();
  return (
    <View
      style={{
        paddingHorizontal: 8,
        paddingVertical: 2,
        borderRadius: 999,
        borderWidth: 1,
        borderColor: colors['color-border-strong'],
        backgroundColor: colors['color-surface-muted'],
      }}
    >
      <Text size={10.5} weight="bold" color="color-text-muted">
        Draft
      </Text>
    </View>
  );
}
