import { View } from 'react-native';

import { Text } from '@/kit/Text';
import { underWhite } from '@/kit/theme/ink';
import { useThemeColors } from '@/kit/theme/tokens';
import { initials } from '@/rules/initials';

interface InitialsBadgeProps {
  name: string;
  size?: number;
  /** Without a corner radius, the badge is round. */
  radius?: number;
  /** Filled in the brand colour. */
  solid?: boolean;
}

/** The initials of a person or a business. The name itself is written beside them. */
export function InitialsBadge({ name, size = 36, radius, solid = false }: InitialsBadgeProps) {
  const colors = useThemeColors();
  return (
    <View
      aria-hidden
      style={{
        width: size,
        height: size,
        alignItems: 'center',
        justifyContent: 'center',
        borderRadius: radius ?? size / 2,
        backgroundColor: solid ? underWhite(colors['color-brand']) : colors['color-brand-soft'],
      }}
    >
      <Text
        size={0.36 * size}
        weight="bold"
        color={solid ? 'color-brand-contrast' : 'color-brand-strong'}
        allowFontScaling={false}
      >
        {initials(name)}
      </Text>
    </View>
  );
}
