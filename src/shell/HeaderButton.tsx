import type { ReactNode } from 'react';
import { Pressable } from 'react-native';

import type { IconType } from '@/kit/IconType';
import { useThemeColors } from '@/kit/theme/tokens';

interface HeaderButtonProps {
  icon: IconType;
  label: string;
  size?: number;
  onPress: () => void;
  /** Lies over the icon. */
  children?: ReactNode;
}

/** An icon to tap in a header. */
export function HeaderButton({ icon: Icon, label, size = 40, onPress, children }: HeaderButtonProps) {
  const colors = useThemeColors();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      hitSlop={4}
      onPress={onPress}
      style={({ pressed }) => ({
        width: size,
        height: size,
        alignItems: 'center',
        justifyContent: 'center',
        borderRadius: size / 3,
        backgroundColor: pressed ? colors['color-surface-pressed'] : 'transparent',
      })}
    >
      <Icon size={20} color={colors['color-text-muted']} />
      {children}
    </Pressable>
  );
}
