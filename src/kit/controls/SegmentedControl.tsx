import { View } from 'react-native';

import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { underWhite } from '@/kit/theme/ink';
import { useThemeColors } from '@/kit/theme/palette';

import { LABEL_FONT, resolveSegmentColors, SEGMENT_SIZE } from './controlMetrics';

interface SegmentedControlProps<Value extends string> {
  options: readonly { value: Value; label: string }[];
  value: Value;
  onChange: (value: Value) => void;
  gap?: number;
}

/** A choice between a few values, all in sight. */
export function SegmentedControl<Value extends string>({
  options,
  value,
  onChange,
  gap = 8,
}: SegmentedControlProps<Value>) {
  const palette = useThemeColors();
  return (
    <View style={{ flexDirection: 'row', gap }}>
      {options.map((option) => {
        const selected = option.value === value;
        const colors = resolveSegmentColors(selected, palette);
        return (
          <Tappable
            key={option.value}
            aria-selected={selected}
            onPress={() => onChange(option.value)}
            style={{
              flex: 1,
              height: SEGMENT_SIZE.height,
              alignItems: 'center',
              justifyContent: 'center',
              paddingHorizontal: 6,
              borderRadius: SEGMENT_SIZE.radius,
              borderWidth: colors.borderWidth,
              borderColor: colors.borderColor,
              backgroundColor: underWhite(colors.background),
            }}
          >
            <Text
              size={SEGMENT_SIZE.fontSize}
              numberOfLines={1}
              style={{ color: colors.foreground, fontFamily: LABEL_FONT }}
            >
              {option.label}
            </Text>
          </Tappable>
        );
      })}
    </View>
  );
}
