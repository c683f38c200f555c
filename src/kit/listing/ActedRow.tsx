import type { ComponentProps, PropsWithChildren } from 'react';
import { PixelRatio, View } from 'react-native';

import { ActionButton } from '@/kit/controls/ActionButton';
import { useShellLayout } from '@/kit/shellLayout';
import { useThemeColor } from '@/kit/theme/tokens';

export type RowAction = ComponentProps<typeof ActionButton>;

interface ActedRowProps {
  action: RowAction | undefined;
  /** Other rows have a button: without one, this row leaves its place empty in columns. */
  inLine?: boolean;
}

/** The width of the longest usual label, "Reverse". */
const BUTTON_WIDTH = 84;

/**
 * A `ListingRow` with a button: at its end on tablets, below its figures on phones. To a screen reader the button is an
 * element of its own.
 */
export function ActedRow({ action, inLine = false, children }: PropsWithChildren<ActedRowProps>) {
  const divider = useThemeColor('color-divider');
  const { tablet } = useShellLayout();
  if (!action && !(inLine && tablet)) return children;
  return (
    <View
      style={{
        flexDirection: tablet ? 'row' : 'column',
        alignItems: tablet ? 'center' : 'stretch',
        borderBottomWidth: 1,
        borderBottomColor: divider,
      }}
    >
      {/* Its own line gives way to the one below both. */}
      <View style={{ flexGrow: 1, flexShrink: 1, overflow: 'hidden' }}>
        <View style={{ marginBottom: -1 }}>{children}</View>
      </View>
      <View
        style={{
          minWidth: BUTTON_WIDTH * PixelRatio.getFontScale(),
          alignItems: 'flex-end',
          paddingRight: 14,
          paddingBottom: tablet ? 0 : 10,
        }}
      >
        {action && <ActionButton {...action} />}
      </View>
    </View>
  );
}
