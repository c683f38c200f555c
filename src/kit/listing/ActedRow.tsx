import type { ComponentProps, PropsWithChildren } from 'react';
import { View } from 'react-native';

import { ActionButton } from '@/kit/controls/ActionButton';
import { useShellLayout } from '@/kit/shellLayout';
import { useThemeColor } from '@/kit/theme/tokens';

export type RowAction = ComponentProps<typeof ActionButton>;

/** A `ListingRow` with a button: at its end on tablets, below its figures on phones. A screen reader finds it by itself. */
export function ActedRow({ action, children }: PropsWithChildren<{ action: RowAction | undefined }>) {
  const divider = useThemeColor('color-divider');
  const { tablet } = useShellLayout();
  if (!action) return children;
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
      <View style={{ flexGrow: 1, flexShrink: 1, marginBottom: -1, overflow: 'hidden' }}>{children}</View>
      <View style={{ alignItems: 'flex-end', paddingRight: 14, paddingBottom: tablet ? 0 : 10 }}>
        <ActionButton {...action} />
      </View>
    </View>
  );
}
