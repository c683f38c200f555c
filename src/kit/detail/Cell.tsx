import type { PropsWithChildren } from 'react';
import type { StyleProp, TextStyle } from 'react-native';

import { MONO } from '@/kit/charts/Figure';
import { Text } from '@/kit/Text';

import { tableColumn } from './tableColumn';

/** The style of codes and amounts. */
export const mono: TextStyle = { fontFamily: MONO };

interface CellProps extends PropsWithChildren {
  w?: number;
  right?: boolean;
  style?: StyleProp<TextStyle>;
}

/** One line of text in a table's row. */
export function Cell({ w, right, style, children }: CellProps) {
  return (
    <Text size={12.5} numberOfLines={1} style={[tableColumn(w, right), style]}>
      {children}
    </Text>
  );
}
