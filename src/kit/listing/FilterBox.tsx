import type { PropsWithChildren } from 'react';
import { PixelRatio, View } from 'react-native';

import { useShellLayout } from '@/kit/shellLayout';

/** As high as the search that it stands beside on tablets. */
export const TABLET_FILTER_HEIGHT = 44;

/** The room of one filter: two share a line on phones. */
export function FilterBox({ children }: PropsWithChildren) {
  const { tablet } = useShellLayout();
  return (
    <View style={tablet ? { width: 142 } : { flexGrow: 1, flexBasis: 115 * PixelRatio.getFontScale() }}>
      {children}
    </View>
  );
}
