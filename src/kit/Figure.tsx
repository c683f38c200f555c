import type { ComponentProps } from 'react';
import { PixelRatio } from 'react-native';

import { Text } from './Text';
import { FIGURES } from './theme/typeface';

/** Typed text, which a field shows. */
export const MONO = FIGURES.regular;

/**
 * A figure, a code or an amount. Beside a label it keeps its width, because an amount must not break after its minus.
 * On a device with larger letters, a single line shrinks before it is cut off: half an amount misleads. Android tries
 * several sizes to fit a text, which is too slow to do for everyone.
 */
export function Figure({ weight = 'regular', style, ...rest }: ComponentProps<typeof Text>) {
  return (
    <Text
      adjustsFontSizeToFit={rest.numberOfLines === 1 && PixelRatio.getFontScale() > 1}
      {...rest}
      style={[{ flexShrink: 0, fontFamily: FIGURES[weight] }, style]}
    />
  );
}
