import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { RowButton } from '@/kit/controls/RowButton';
import { useBelowNotices } from '@/kit/sheets/useBelowNotices';
import { useThemeColors } from '@/kit/theme/tokens';

import type { DrawerModel } from './DrawerModel';

/** The buttons below the record. They wait for the record, and take no room if it has none or can't be read. */
export function DrawerActions({ model: { actions, loading, error } }: { model: DrawerModel }) {
  const colors = useThemeColors();
  const { bottom } = useSafeAreaInsets();
  const belowNotices = useBelowNotices();
  const hasNone = !loading && (actions ?? []).length === 0;
  if (error || hasNone) return <View style={{ height: bottom }} />;
  const fills = { primary: colors['color-success'], danger: colors['color-danger'], outline: undefined };
  return (
    <View
      ref={belowNotices}
      style={{
        flexDirection: 'row',
        flexWrap: 'wrap',
        gap: 10,
        paddingHorizontal: 18,
        paddingTop: 12,
        paddingBottom: 12 + bottom,
        borderTopWidth: 1,
        borderTopColor: colors['color-border'],
      }}
    >
      {!loading &&
        actions?.map(({ key, variant, loading: busy, ...action }) => (
          <RowButton key={key} {...action} height={48} fill={fills[variant]} busy={busy} />
        ))}
    </View>
  );
}
