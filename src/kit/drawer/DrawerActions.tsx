import { ActivityIndicator, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';

import type { DrawerAction, DrawerModel } from './DrawerModel';

/** The buttons below the record; none before it is there. */
export function DrawerActions({ model: { actions, loading, error } }: { model: DrawerModel }) {
  const colors = useThemeColors();
  const { bottom } = useSafeAreaInsets();
  const known = loading !== true && (error === undefined || error === '');
  return (
    <View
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
      {known && actions?.map((action) => <ActionOfRecord key={action.key} action={action} />)}
    </View>
  );
}

function ActionOfRecord({ action }: { action: DrawerAction }) {
  const { label, variant, disabled = false, loading = false, onPress } = action;
  const colors = useThemeColors();
  const { fontScale } = useWindowDimensions();
  const fill = { primary: colors['color-success'], danger: colors['color-danger'], outline: 'transparent' }[variant];
  const ink = variant === 'outline' ? 'color-text' : 'color-brand-contrast';
  return (
    <Tappable
      accessibilityLabel={label}
      aria-busy={loading}
      disabled={disabled || loading}
      onPress={onPress}
      style={{
        flex: 1,
        // An equal share, but enough for a long label.
        minWidth: 8.6 * fontScale * label.length + 14,
        minHeight: 48,
        alignItems: 'center',
        justifyContent: 'center',
        paddingHorizontal: 4,
        borderRadius: 10,
        borderWidth: variant === 'outline' ? 1 : 0,
        borderColor: colors['color-border-strong'],
        backgroundColor: fill,
      }}
    >
      {loading ? (
        <ActivityIndicator size="small" color={colors[ink]} />
      ) : (
        <Text weight="bold" color={ink} numberOfLines={1}>
          {label}
        </Text>
      )}
    </Tappable>
  );
}
