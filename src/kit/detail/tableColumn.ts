import type { TextStyle, ViewStyle } from 'react-native';

/** The header and the rows of a table stand in the same columns. */
export const TABLE_LINE: ViewStyle = { flexDirection: 'row', alignItems: 'center', gap: 10, paddingHorizontal: 14 };

export function tableColumn(width?: number, right = false): TextStyle {
  return {
    ...(width === undefined ? { flex: 1, minWidth: 0 } : { width }),
    textAlign: right ? 'right' : 'left',
  };
}
