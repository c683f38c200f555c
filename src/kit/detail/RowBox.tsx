import { View, type ViewProps } from 'react-native';

import { useThemeColor } from '@/kit/theme/tokens';

import { TABLE_LINE } from './tableColumn';

/** A row of a table. A screen reader takes the whole row as one element, so a row with buttons must not set this. */
export function RowBox({ last = false, style, ...rest }: ViewProps & { last?: boolean }) {
  const divider = useThemeColor('color-divider');
  return (
    <View
      accessible
      {...rest}
      style={[
        TABLE_LINE,
        { minHeight: 44, paddingVertical: 8, borderBottomWidth: last ? 0 : 1, borderBottomColor: divider },
        style,
      ]}
    />
  );
}
