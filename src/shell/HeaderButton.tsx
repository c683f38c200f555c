import type { ReactNode } from 'react';
import { Pressable } from 'react-native';

import type { IconType } from '@/kit/IconType';
import { useThemeColors } from '@/kit/theme/tokens';
import { TouchReach } from '@/platform/TouchReach';

interface HeaderButtonProps {
  icon: IconType;
  label: string;
  size?: number;
  disabled?: boolean;
  onPress: () => void;
  /** Shown over the icon. */
  children?: ReactNode;
}

/** An icon to tap in a header. */
export function HeaderButton({ icon: Icon, label, size = 40, disabled = false, onPress, children }: HeaderButtonProps) {
  const colors = useThemeColors();
  const reach = Math.max(4, (46 - size) / 2);
  const slop = { top: reach, right: reach, bottom: reach, left: reach };
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      hitSlop={slop}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => ({
        width: size,
        height: size,
        alignItems: 'center',
        justifyContent: 'center',
        borderRadius: size / 3,
        opacity: disabled ? 0.5 : 1,
        backgroundColor: pressed ? colors['color-surface-pressed'] : 'transparent',
      })}
    >
      <TouchReach slop={slop} />
      <Icon size={20} color={colors['color-text-muted']} />
      {children}
    </Pressable>
  );
}
