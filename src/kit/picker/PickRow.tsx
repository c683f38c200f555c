import Check from 'lucide-react-native/icons/check';
import { memo } from 'react';
import { Pressable, View } from 'react-native';

import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';

import type { PickItem } from './searchItems';

interface PickRowProps extends PickItem {
  chosen: boolean;
  onPress: (id: string) => void;
}

export const PickRow = memo(function PickRow({ id, label, sub = '', chosen, onPress }: PickRowProps) {
  const colors = useThemeColors();
  return (
    <Pressable
      accessibilityRole="button"
      aria-selected={chosen}
      onPress={() => onPress(id)}
      style={({ pressed }) => ({
        minHeight: 48,
        flexDirection: 'row',
        alignItems: 'center',
        gap: 10,
        paddingVertical: 6,
        borderBottomWidth: 1,
        borderBottomColor: colors['color-divider'],
        backgroundColor: pressed ? colors['color-surface-pressed'] : 'transparent',
      })}
    >
      <View style={{ flex: 1 }}>
        <Text numberOfLines={1}>{label}</Text>
        {sub !== '' && (
          <Text size={12} color="color-text-muted" numberOfLines={1}>
            {sub}
          </Text>
        )}
      </View>
      {chosen && <Check size={18} color={colors['color-brand']} />}
    </Pressable>
  );
});
