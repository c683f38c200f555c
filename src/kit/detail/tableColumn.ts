import { PixelRatio, type TextStyle, type ViewStyle } from 'react-native';

/** Keeps the header and the rows of a table in the same columns. */
export const TABLE_LINE: ViewStyle = { flexDirection: 'row', alignItems: 'center', gap: 10, paddingHorizontal: 14 };

/** Larger letters need wider columns. */
export function columnWidth(width: number): number {
  return width * PixelRatio.getFontScale();
}

export function tableColumn(width?: number, right = false): TextStyle {
  return {
    ...(width === undefined ? { flex: 1, minWidth: 0 } : { width: columnWidth(width) }),
    textAlign: right ? 'right' : 'left',
  };
}
