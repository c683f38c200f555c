import ChevronsUpDown from 'lucide-react-native/icons/chevrons-up-down';
import type { PropsWithChildren } from 'react';
import { View } from 'react-native';

import { columnWidth } from '@/kit/detail/tableColumn';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';

interface UnitBoxProps extends PropsWithChildren {
  height: number;
  bad: boolean;
  unit: string;
  /** Said for the button that changes the unit. */
  label: string;
  /** For a product that also comes in packs. */
  onChangeUnit?: () => void;
}

/** Fills the box around a quantity, which draws none of its own. */
export function inUnitBox() {
  return {
    flex: 1,
    // For the digits of 12.50. A long unit gives way.
    minWidth: 16 + columnWidth(42),
    height: '100%',
    paddingHorizontal: 8,
    borderWidth: 0,
    backgroundColor: 'transparent',
  } as const;
}

/** A quantity with its unit, which a press changes where the product comes in packs. */
export function UnitBox({ height, bad, unit, label, onChangeUnit, children }: UnitBoxProps) {
  const colors = useThemeColors();
  return (
    <View
      style={{
        height,
        flexDirection: 'row',
        borderRadius: 9,
        borderWidth: 1,
        borderColor: colors[bad ? 'color-danger' : 'color-input-border'],
        backgroundColor: colors['color-input-bg'],
      }}
    >
      {children}
      {onChangeUnit ? (
        <Tappable
          accessibilityLabel={label}
          hitSlop={{ top: 4, bottom: 4 }}
          onPress={onChangeUnit}
          style={{
            flexShrink: 1,
            maxWidth: '62%',
            flexDirection: 'row',
            alignItems: 'center',
            gap: 3,
            paddingHorizontal: 8,
            borderLeftWidth: 1,
            borderLeftColor: colors['color-input-border'],
          }}
        >
          <Text size={12.5} weight="semibold" color="color-brand-strong" numberOfLines={1} style={{ flexShrink: 1 }}>
            {unit}
          </Text>
          <ChevronsUpDown size={12} color={colors['color-brand-strong']} />
        </Tappable>
      ) : (
        <Text
          size={12.5}
          color="color-text-muted"
          numberOfLines={1}
          style={{ flexShrink: 1, maxWidth: '50%', alignSelf: 'center', paddingRight: 11 }}
        >
          {unit}
        </Text>
      )}
    </View>
  );
}
