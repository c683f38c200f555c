import type { PropsWithChildren } from 'react';
import { View } from 'react-native';

import { useThemeColor } from '@/kit/theme/tokens';

/** Where the search and the filters stand above the rows, with a line below them. */
export function ListingHead({ children }: PropsWithChildren) {
  const border = useThemeColor('color-border');
  return (
    <View
      style={{ gap: 8, paddingHorizontal: 12, paddingVertical: 10, borderBottomWidth: 1, borderBottomColor: border }}
    >
      {children}
    </View>
  );
}
