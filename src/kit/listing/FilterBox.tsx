import type { PropsWithChildren } from 'react';
import { PixelRatio, View } from 'react-native';

import { useShellLayout } from '@/kit/shellLayout';

/** On tablets a filter is as high as the search beside it. */
export function useFilterHeight(): number | undefined {
  return useShellLayout().tablet ? 44 : undefined;
}

/** The width of one filter: two fit on a line on phones. */
export function FilterBox({ children }: PropsWithChildren) {
  const { tablet } = useShellLayout();
  const scale = PixelRatio.getFontScale();
  return <View style={tablet ? { width: 142 * scale } : { flexGrow: 1, flexBasis: 115 * scale }}>{children}</View>;
}
