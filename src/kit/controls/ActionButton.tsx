import type { IconType } from '@/kit/IconType';
import { Tappable, type TappableProps } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';

import { PRIMARY_FILL } from './Button';

interface ActionButtonProps extends Omit<TappableProps, 'children' | 'feedback'> {
  /** Announced even when only the icon shows. */
  label: string;
  icon?: IconType;
  variant?: 'outline' | 'primary' | 'danger';
  iconOnly?: boolean;
}

/** The small button of list rows and of the action bars in drawers. */
export function ActionButton({
  label,
  icon: Icon,
  variant = 'outline',
  iconOnly = false,
  style,
  ...rest
}: ActionButtonProps) {
  const colors = useThemeColors();
  const look = {
    outline: { fill: colors['color-surface'], border: colors['color-border-strong'], ink: 'color-text' },
    primary: { fill: PRIMARY_FILL, border: PRIMARY_FILL, ink: 'color-brand-contrast' },
    danger: { fill: colors['color-danger-soft'], border: 'rgba(244,63,94,0.35)', ink: 'color-danger' },
  } as const;
  const { fill, border, ink } = look[variant];
  const side = iconOnly ? 5 : 2;
  return (
    <Tappable
      accessibilityLabel={label}
      hitSlop={{ top: 8, bottom: 8, left: side, right: side }}
      {...rest}
      style={[
        {
          minHeight: 32,
          minWidth: 32,
          paddingHorizontal: iconOnly ? 0 : 10,
          flexDirection: 'row',
          alignItems: 'center',
          justifyContent: 'center',
          gap: 5,
          borderRadius: 8,
          borderWidth: 1,
          borderColor: border,
          backgroundColor: fill,
        },
        style,
      ]}
    >
      {Icon && <Icon size={iconOnly ? 14 : 13} color={colors[ink]} />}
      {!iconOnly && (
        <Text size={12} weight="semibold" color={ink} numberOfLines={1}>
          {label}
        </Text>
      )}
    </Tappable>
  );
}
