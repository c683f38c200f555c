import type { PropsWithChildren } from 'react';
import { View } from 'react-native';

import { SPACE } from './theme/spacing';

/** Fills the area with a few centred lines, in place of its content. */
export function StatusArea({ children }: PropsWithChildren) {
  return (
    <View style={{ flexGrow: 1, alignItems: 'center', justifyContent: 'center', gap: SPACE.sm, padding: SPACE.xl }}>
      {children}
    </View>
  );
}
