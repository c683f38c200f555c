import Check from 'lucide-react-native/icons/check';
import type { PropsWithChildren } from 'react';
import { View } from 'react-native';

import { Tappable } from '@/kit/Tappable';
import { useThemeColors } from '@/kit/theme/tokens';

interface CheckRowProps extends PropsWithChildren {
  checked: boolean;
  label: string;
  /** What else the row says. */
  also?: readonly (string | undefined)[];
  onPress: () => void;
}

/** One of several that can be chosen together: a box to check, and beside it what is chosen. */
export function CheckRow({ checked, label, also, onPress, children }: CheckRowProps) {
  const colors = useThemeColors();
  return (
    <Tappable
      role="checkbox"
      chosen={checked}
      accessibilityLabel={label}
      also={also}
      onPress={onPress}
      style={{ minHeight: 48, flexDirection: 'row', alignItems: 'center', gap: 10, paddingVertical: 8 }}
    >
      <View
        style={{
          width: 22,
          height: 22,
          alignItems: 'center',
          justifyContent: 'center',
          borderRadius: 6,
          borderWidth: 1.5,
          borderColor: colors[checked ? 'color-brand' : 'color-input-border'],
          backgroundColor: colors[checked ? 'color-brand' : 'color-input-bg'],
        }}
      >
        {checked && <Check size={15} strokeWidth={3} color={colors['color-brand-contrast']} />}
      </View>
      {children}
    </Tappable>
  );
}
