import { View, type StyleProp, type ViewStyle } from 'react-native';

import { Text } from '@/kit/Text';
import { underWhite } from '@/kit/theme/ink';
import { useThemeColors } from '@/kit/theme/tokens';

interface CountBadgeProps {
  count: number | string;
  /** Red instead of amber. */
  urgent?: boolean;
  style?: StyleProp<ViewStyle>;
}

/** A small number for things that are waiting. */
export function CountBadge({ count, urgent = true, style }: CountBadgeProps) {
  const colors = useThemeColors();
  return (
    <View
      pointerEvents="none"
      style={[
        {
          minWidth: 18,
          height: 18,
          alignItems: 'center',
          justifyContent: 'center',
          paddingHorizontal: 5,
          borderRadius: 9,
          backgroundColor: underWhite(colors[urgent ? 'color-danger' : 'color-warning']),
        },
        style,
      ]}
    >
      <Text size={10.5} weight="bold" color="color-brand-contrast" allowFontScaling={false}>
        {count}
      </Text>
    </View>
  );
}
