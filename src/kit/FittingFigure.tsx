import { useState, type ComponentProps } from 'react';
import { PixelRatio } from 'react-native';

import { Text } from './Text';

import { Figure } from './Figure';

/** The widest sign of each typeface, as a share of the text size. */
const SIGN_WIDTH = { figures: 0.62, interface: 0.68 };

interface FittingFigureProps extends Omit<ComponentProps<typeof Figure>, 'children'> {
  size: number;
  face?: keyof typeof SIGN_WIDTH;
  children: string;
}

/** A figure on one line, smaller where it would be cut: half an amount reads as another one. */
export function FittingFigure({ size, face = 'figures', style, children, ...rest }: FittingFigureProps) {
  const [room, setRoom] = useState(Infinity);
  const Words = face === 'figures' ? Figure : Text;
  return (
    <Words
      numberOfLines={1}
      {...rest}
      size={Math.min(size, room / (SIGN_WIDTH[face] * PixelRatio.getFontScale() * children.length))}
      style={[{ lineHeight: size * 1.2 }, style]}
      onLayout={({ nativeEvent }) => setRoom(nativeEvent.layout.width)}
    >
      {children}
    </Words>
  );
}
