import { useImperativeHandle, type ReactNode, type Ref } from 'react';
import type { View } from 'react-native';

import type { IconType } from '@/kit/IconType';
import { linesOf } from '@/kit/letters';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { underWhite } from '@/kit/theme/ink';
import { useThemeColors, type ThemeToken } from '@/kit/theme/tokens';
import { useInSight } from '@/kit/useInSight';

import { FoldArrow } from './FoldArrow';
import { useShellUi } from './shellUi';

const LOOKS = {
  idle: { ink: 'color-text-muted' },
  /** Its screen is open, or the section is closed and contains that screen. */
  current: { ink: 'color-brand-contrast', fill: 'color-brand' },
  /** An open section that contains the current screen. */
  around: { ink: 'color-brand-strong' },
  /** A section whose menu shows beside the narrow sidebar. */
  menu: { ink: 'color-brand-strong', fill: 'color-brand-soft' },
} as const satisfies Record<string, { ink: ThemeToken; fill?: ThemeToken }>;

interface SidebarRowProps {
  ref?: Ref<View>;
  icon: IconType;
  label: string;
  look: keyof typeof LOOKS;
  /** For a module: whether its screen is open. */
  selected?: boolean;
  /** For a section: whether its modules show. */
  expanded?: boolean;
  /** Follows the label. */
  end?: ReactNode;
  /** Shown over the icon while the sidebar is narrow. */
  badge?: ReactNode;
  /** What `end` or `badge` says, for a screen reader. */
  also?: string;
  onPress: () => void;
}

/** A row of the sidebar, reduced to its icon while the sidebar is narrow. */
export function SidebarRow(props: SidebarRowProps) {
  const { ref, icon: Icon, label, look, selected, expanded, end, badge, also, onPress } = props;
  const colors = useThemeColors();
  const collapsed = useShellUi((ui) => ui.collapsed);
  const row = useInSight(look === 'current');
  useImperativeHandle<View | null, View | null>(ref, () => row.current, [row]);
  const { ink, fill }: { ink: ThemeToken; fill?: ThemeToken } = LOOKS[look];
  return (
    <Tappable
      ref={row}
      accessibilityLabel={label}
      also={[also]}
      chosen={selected}
      aria-expanded={expanded}
      onPress={onPress}
      feedback={fill ? 'none' : { backgroundColor: colors['color-brand-muted'] }}
      style={{
        minHeight: 44,
        flexDirection: 'row',
        alignItems: 'center',
        justifyContent: collapsed ? 'center' : 'flex-start',
        gap: 10,
        paddingHorizontal: collapsed ? 0 : 12,
        borderRadius: 10,
        backgroundColor: fill ? underWhite(colors[fill]) : 'transparent',
      }}
    >
      <Icon size={collapsed ? 18 : 16} color={colors[ink]} />
      {collapsed ? (
        badge
      ) : (
        <>
          <Text
            size={13.5}
            weight={look === 'idle' ? 'medium' : 'semibold'}
            color={ink}
            numberOfLines={linesOf(1)}
            maxFontSizeMultiplier={1.3}
            style={{ flex: 1 }}
          >
            {label}
          </Text>
          {end}
          {expanded !== undefined && <FoldArrow open={expanded} size={16} color={colors[ink]} />}
        </>
      )}
    </Tappable>
  );
}
