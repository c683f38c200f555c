import type { PropsWithChildren } from 'react';
import { View } from 'react-native';

import { useThemeColor } from '@/kit/theme/tokens';

import { TABLE_LINE } from './tableColumn';

/** A row of a table. */
export function RowBox({ last = false, children }: PropsWithChildren<{ last?: boolean }>) {
  const divider = useThemeColor('color-divider');
  return (
    <View
      accessible
      style={[
        TABLE_LINE,
        { minHeight: 44, paddingVertical: 8, borderBottomWidth: last ? 0 : 1, borderBottomColor: divider },
      ]}
    >
      {children}
    </View>
  );
}
