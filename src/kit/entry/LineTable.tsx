import { useState, type PropsWithChildren } from 'react';
import { ScrollView, View } from 'react-native';

import { columnWidth } from '@/kit/detail/tableColumn';
import { useThemeColors } from '@/kit/theme/tokens';

/** Narrower than this, the table scrolls sideways. */
const NARROWEST = 920;

/** Holds the lines of a document on a wide screen, under their head. */
export function LineTable({ children }: PropsWithChildren) {
  const colors = useThemeColors();
  const [room, setRoom] = useState(0);
  return (
    <ScrollView
      horizontal
      keyboardShouldPersistTaps="handled"
      onLayout={({ nativeEvent }) => setRoom(nativeEvent.layout.width - 2)}
      style={{ borderRadius: 10, borderWidth: 1, borderColor: colors['color-border-strong'] }}
    >
      <View style={{ width: Math.max(columnWidth(NARROWEST), room) }}>{children}</View>
    </ScrollView>
  );
}
