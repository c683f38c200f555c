import { useState, type ComponentProps } from 'react';

import { Figure } from './Figure';

/** The widest sign of the face, as a share of the text size. */
const SIGN_WIDTH = 0.62;

interface FittingFigureProps extends Omit<ComponentProps<typeof Figure>, 'children'> {
  size: number;
  children: string;
}

/** A figure on one line, smaller where it would be cut: half an amount reads as another one. */
export function FittingFigure({ size, style, children, ...rest }: FittingFigureProps) {
  const [room, setRoom] = useState(Infinity);
  return (
    <Figure
      numberOfLines={1}
      {...rest}
      size={Math.min(size, room / (SIGN_WIDTH * children.length))}
      style={[{ lineHeight: size * 1.2 }, style]}
      onLayout={({ nativeEvent }) => setRoom(nativeEvent.layout.width)}
    >
      {children}
    </Figure>
  );
}
