import type { ComponentProps } from 'react';
import { PixelRatio } from 'react-native';

import { Text } from '@/kit/Text';

/** The face of every figure, code and amount. */
export const MONO = 'monospace';

/** Unlike the interface typeface, it is one family in all weights. */
const WEIGHTS = { regular: '400', medium: '500', semibold: '600', bold: '700', extrabold: '800' } as const;

/**
 * A text in that face. Where someone reads in large letters, a single line shrinks before it is cut: half an amount
 * misleads. Fitting takes Android several tries for each text, so nobody else pays for it.
 */
export function Figure({ weight = 'regular', style, ...rest }: ComponentProps<typeof Text>) {
  return (
    <Text
      adjustsFontSizeToFit={rest.numberOfLines === 1 && PixelRatio.getFontScale() > 1}
      {...rest}
      style={[{ fontFamily: MONO, fontWeight: WEIGHTS[weight] }, style]}
    />
  );
}
