import { useState, type ComponentProps } from 'react';
import { PixelRatio } from 'react-native';

import { Figure } from './Figure';

/** The width of each sign, as a share of the text size. */
const SIGN_WIDTH = 0.6;

interface FittingFigureProps extends Omit<ComponentProps<typeof Figure>, 'children'> {
  size: number;
  children: string;
}

/** A figure on one line, drawn smaller where it would be cut off: half an amount reads like another amount. */
export function FittingFigure({ size, style, children, ...rest }: FittingFigureProps) {
  const [room, setRoom] = useState(Infinity);
  return (
    <Figure
      numberOfLines={1}
      {...rest}
      size={Math.min(size, room / (SIGN_WIDTH * PixelRatio.getFontScale() * children.length))}
      style={[{ lineHeight: size * 1.2 }, style]}
      // A browser reports a width of 69.5 as 70, which would cut off the last character.
      onLayout={({ nativeEvent }) => setRoom(nativeEvent.layout.width - 0.5)}
    >
      {children}
    </Figure>
  );
}
