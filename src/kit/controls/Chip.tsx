import type { ReactNode } from 'react';
import { View } from 'react-native';

import { linesOf } from '@/kit/letters';
import { Tappable, type TappableProps } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { underWhite, useInk } from '@/kit/theme/ink';
import { useThemeColors } from '@/kit/theme/palette';

import { fmt } from '@/rules/fmt';

import { CHIP_SIZE, resolveChipColors, type ChipTone } from './controlMetrics';

interface ChipProps extends Omit<TappableProps, 'children'> {
  label: string;
  selected?: boolean;
  tone?: ChipTone;
  /** The colour of the dot and of the selected border, in place of the tone's. */
  tint?: string;
  /** Filled in the brand colour while selected. */
  solidActive?: boolean;
  dot?: boolean;
  /** A count, or a figure that is already formatted. */
  count?: number | string;
  icon?: ReactNode;
  height?: number;
}

/** The chip of filters and choices. */
export function Chip({
  label,
  selected = false,
  tone = 'neutral',
  tint,
  solidActive = false,
  dot = false,
  count,
  icon,
  height = CHIP_SIZE.height,
  style,
  ...rest
}: ChipProps) {
  const colors = resolveChipColors({ selected, tone, tint, solidActive }, useThemeColors());
  const ink = useInk(colors.foreground);
  const badgeInk = useInk(colors.badgeText);
  const reach = Math.max(0, (44 - height) / 2);
  return (
    <Tappable
      repeats
      hitSlop={{ top: reach, bottom: reach }}
      {...rest}
      chosen={selected}
      style={[
        {
          minHeight: height,
          flexDirection: 'row',
          alignItems: 'center',
          gap: CHIP_SIZE.gap,
          paddingHorizontal: CHIP_SIZE.paddingX,
          borderRadius: CHIP_SIZE.radius,
          borderWidth: colors.borderWidth,
          borderColor: colors.borderColor,
          backgroundColor: underWhite(colors.background),
        },
        style,
      ]}
    >
      {icon ??
        (dot && !(solidActive && selected) && (
          <View
            style={{
              width: CHIP_SIZE.dot,
              height: CHIP_SIZE.dot,
              borderRadius: CHIP_SIZE.dot / 2,
              backgroundColor: colors.dot,
            }}
          />
        ))}
      <Text
        size={CHIP_SIZE.fontSize}
        weight="semibold"
        numberOfLines={linesOf(1)}
        style={{ color: ink, flexShrink: 1 }}
      >
        {label}
      </Text>
      {count !== undefined && (
        <View style={{ paddingHorizontal: 6, borderRadius: 7, backgroundColor: colors.badge }}>
          <Text size={11} weight="bold" style={{ color: badgeInk }}>
            {typeof count === 'string' ? count : fmt.count(count)}
          </Text>
        </View>
      )}
    </Tappable>
  );
}
