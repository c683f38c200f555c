import type { ComponentProps } from 'react';
import { PixelRatio } from 'react-native';

import { Text } from './Text';

/** The typeface of every figure, code and amount. */
export const MONO = 'monospace';

/** Unlike the interface typeface, it is one family in all weights. Android draws whatever is below 700 as regular. */
const WEIGHTS = { regular: '400', medium: '500', semibold: '700', bold: '700', extrabold: '800' } as const;

/**
 * A text in that typeface. Beside a label it keeps its width, for an amount must not break after its minus. On a device
 * set to larger letters, a single line shrinks before it is cut: half an amount misleads. Android tries several sizes to
 * fit a text, which is too slow to do for everyone.
 */
export function Figure({ weight = 'regular', style, ...rest }: ComponentProps<typeof Text>) {
  return (
    <Text
      adjustsFontSizeToFit={rest.numberOfLines === 1 && PixelRatio.getFontScale() > 1}
      {...rest}
      style={[{ flexShrink: 0, fontFamily: MONO, fontWeight: WEIGHTS[weight] }, style]}
    />
  );
}
