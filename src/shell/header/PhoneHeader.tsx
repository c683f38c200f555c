import type { PropsWithChildren } from 'react';
import { View } from 'react-native';

import { SPACE } from '@/kit/theme/spacing';
import { useThemeColors } from '@/kit/theme/tokens';

/** The bar above a screen on phones. */
export function PhoneHeader({ children }: PropsWithChildren) {
  const colors = useThemeColors();
  return (
    <View
      style={{
        minHeight: 56,
        flexDirection: 'row',
        alignItems: 'center',
        gap: SPACE.sm,
        paddingHorizontal: SPACE.md,
        paddingVertical: SPACE.xs,
        borderBottomWidth: 1,
        borderBottomColor: colors['color-border'],
        backgroundColor: colors['color-shell'],
      }}
    >
      {children}
    </View>
  );
}
