import type { PropsWithChildren } from 'react';
import { View } from 'react-native';

import { useThemeColors } from '@/kit/theme/tokens';

/** Holds the lines of a document on a wide screen, under their head. */
export function LineTable({ children }: PropsWithChildren) {
  const colors = useThemeColors();
  return (
    <View style={{ overflow: 'hidden', borderRadius: 10, borderWidth: 1, borderColor: colors['color-border-strong'] }}>
      {children}
    </View>
  );
}
