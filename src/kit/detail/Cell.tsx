import type { ComponentProps } from 'react';

import { Figure } from '@/kit/Figure';
import { fittingSize } from '@/kit/FittingFigure';
import { Text } from '@/kit/Text';

import { tableColumn } from './tableColumn';

interface CellProps extends ComponentProps<typeof Text> {
  w?: number;
  right?: boolean;
  /** For codes and amounts. */
  mono?: boolean;
}

/** One line of text in a table's row. An amount is drawn smaller where it would be cut off or broken. */
export function Cell({ w, right, mono = false, size = 12.5, numberOfLines = 1, style, ...rest }: CellProps) {
  const Words = mono ? Figure : Text;
  const { children } = rest;
  const words = mono && right && typeof children === 'string' ? children.split(/[ /]/) : [];
  return (
    <Words
      {...rest}
      numberOfLines={numberOfLines}
      size={Math.min(...words.map((word) => fittingSize(word, size, w ?? Infinity)), size)}
      style={[tableColumn(w, right), style]}
    />
  );
}
