import type { ComponentProps } from 'react';

import { Text } from '@/kit/Text';

/** The face of every figure, code and amount. */
export const MONO = 'monospace';

/** Unlike the interface typeface, it is one family in all weights. */
const WEIGHTS = { regular: '400', medium: '500', semibold: '600', bold: '700', extrabold: '800' } as const;

/** A text in that face. On a single line it shrinks where large letters leave too little room: half an amount misleads. */
export function Figure({ weight = 'regular', style, ...rest }: ComponentProps<typeof Text>) {
  return (
    <Text
      adjustsFontSizeToFit={rest.numberOfLines === 1}
      {...rest}
      style={[{ fontFamily: MONO, fontWeight: WEIGHTS[weight] }, style]}
    />
  );
}
