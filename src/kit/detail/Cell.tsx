import type { ComponentProps } from 'react';

import { Figure } from '@/kit/Figure';
import { Text } from '@/kit/Text';

import { tableColumn } from './tableColumn';

interface CellProps extends ComponentProps<typeof Text> {
  w?: number;
  right?: boolean;
  /** For codes and amounts. */
  mono?: boolean;
}

/** One line of text in a table's row. */
export function Cell({ w, right, mono = false, style, ...rest }: CellProps) {
  const Words = mono ? Figure : Text;
  return <Words size={12.5} numberOfLines={1} {...rest} style={[tableColumn(w, right), style]} />;
}
