import { View } from 'react-native';

import { linesOf, wholeWords } from '@/kit/letters';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { underWhite } from '@/kit/theme/ink';
import { useThemeColors } from '@/kit/theme/palette';

import type { ChoiceProps } from './choices';
import { resolveSegmentColors, SEGMENT_SIZE } from './controlMetrics';

/** Segments of equal width, the chosen one filled. */
export function ChoiceSegments<Value extends string>({ options, value, onChange }: ChoiceProps<Value>) {
  const palette = useThemeColors();
  return (
    <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: 8 }}>
      {options.map((option) => {
        const chosen = option.value === value;
        const look = chosen ? option.chosenLook : undefined;
        const colors = {
          ...resolveSegmentColors(chosen && look !== 'outlined', palette),
          ...(look === 'brand' && { background: palette.brand }),
          ...(look === 'outlined' && { borderColor: palette.textMuted }),
        };
        return (
          <Tappable
            key={option.value}
            role="radio"
            chosen={chosen}
            accessibilityLabel={option.spoken}
            disabled={option.disabled}
            onPress={() => onChange(option.value)}
            style={{
              flex: 1,
              minWidth: wholeWords(option.label, SEGMENT_SIZE.fontSize) + (option.icon ? 35 : 14),
              minHeight: SEGMENT_SIZE.height,
              flexDirection: 'row',
              alignItems: 'center',
              justifyContent: 'center',
              gap: 6,
              paddingHorizontal: 4,
              paddingVertical: 4,
              borderRadius: SEGMENT_SIZE.radius,
              // The chosen one has an unseen border, so that all stay equally wide.
              borderWidth: 1,
              borderColor: colors.borderColor ?? 'transparent',
              backgroundColor: underWhite(colors.background),
            }}
          >
            {option.icon && <option.icon size={15} color={colors.foreground} />}
            <Text
              size={SEGMENT_SIZE.fontSize}
              weight="bold"
              numberOfLines={linesOf(2)}
              style={{ color: colors.foreground, flexShrink: 1, textAlign: 'center' }}
            >
              {option.label}
            </Text>
          </Tappable>
        );
      })}
    </View>
  );
}
