import type { ReactNode } from 'react';
import type { IconType } from '@/kit/IconType';
import { Tappable } from '@/kit/Tappable';
import { useThemeColors } from '@/kit/theme/tokens';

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
  return (
    <Tappable
      accessibilityLabel={label}
      hitSlop={Math.max(4, (46 - size) / 2)}
      disabled={disabled}
      onPress={onPress}
      feedback={{ backgroundColor: colors['color-surface-pressed'] }}
      style={{ width: size, height: size, alignItems: 'center', justifyContent: 'center', borderRadius: size / 3 }}
    >
      <Icon size={20} color={colors['color-text-muted']} />
      {children}
    </Tappable>
  );
}
