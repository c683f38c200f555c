import { View } from 'react-native';

import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';

import type { ChartChip } from './chartModels';

/** Equal chips on a track, the selected one raised. */
export function Segmented({ chips, small = false }: { chips: readonly ChartChip[]; small?: boolean }) {
  const colors = useThemeColors();
  return (
    <View
      style={{ flexDirection: 'row', padding: 3, borderRadius: 10, backgroundColor: colors['color-surface-muted'] }}
    >
      {chips.map(({ key, label, on, onPress }) => (
        <Tappable
          key={key}
          feedback="none"
          aria-selected={on}
          hitSlop={small ? { top: 4, bottom: 4 } : undefined}
          onPress={onPress}
          style={{
            flex: 1,
            minHeight: small ? 36 : 44,
            alignItems: 'center',
            justifyContent: 'center',
            paddingHorizontal: 6,
            borderRadius: 8,
            backgroundColor: on ? colors['color-surface'] : 'transparent',
          }}
        >
          <Text
            size={12.5}
            weight={on ? 'bold' : 'medium'}
            color={on ? 'color-text' : 'color-text-muted'}
            numberOfLines={1}
          >
            {label}
          </Text>
        </Tappable>
      ))}
    </View>
  );
}
