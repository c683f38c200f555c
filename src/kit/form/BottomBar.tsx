import type { PropsWithChildren } from 'react';
import { View } from 'react-native';

import { useBelowNotices } from '@/kit/sheets/useBelowNotices';
import { useShellLayout } from '@/kit/shellLayout';
import { useThemeColors } from '@/kit/theme/tokens';

/** The widest that a form page gets. */
export const FORM_WIDTH = 1120;

/** The background of everything that stays at the bottom of a page. */
export function BottomBar({ maxWidth = FORM_WIDTH, children }: PropsWithChildren<{ maxWidth?: number }>) {
  const colors = useThemeColors();
  const { tablet, tabs } = useShellLayout();
  const belowNotices = useBelowNotices();
  return (
    <View
      ref={belowNotices}
      style={{
        alignItems: 'center',
        paddingTop: 10,
        // The raised tab of the register reaches up into the bar.
        paddingBottom: tabs ? 24 : 10,
        // Aligned with the form.
        paddingHorizontal: tablet ? 24 : 14,
        borderTopWidth: 1,
        borderTopColor: colors['color-border'],
        backgroundColor: colors['color-surface'],
      }}
    >
      <View style={{ width: '100%', maxWidth, gap: 8 }}>{children}</View>
    </View>
  );
}
