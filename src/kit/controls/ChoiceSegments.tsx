import { View } from 'react-native';

import { linesOf, wholeWords } from '@/kit/letters';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';

import type { ChoiceProps } from './choices';

const SIZE = 12.5;

/** Equal segments on a track, the chosen one raised. */
export function ChoiceSegments<Value extends string>({ options, value, onChange }: ChoiceProps<Value>) {
  const colors = useThemeColors();
  return (
    <View
      style={{
        flexDirection: 'row',
        flexWrap: 'wrap',
        gap: 3,
        padding: 2,
        borderRadius: 10,
        borderWidth: 1,
        borderColor: colors['color-border'],
        backgroundColor: colors['color-surface-muted'],
      }}
    >
      {options.map((option) => {
        const chosen = option.value === value;
        const ink = chosen ? 'color-text' : 'color-text-muted';
        return (
          <Tappable
            key={option.value}
            role="radio"
            chosen={chosen}
            accessibilityLabel={option.spoken}
            disabled={option.disabled}
            hitSlop={{ top: 4, bottom: 4 }}
            onPress={() => onChange(option.value)}
            style={{
              flex: 1,
              minWidth: wholeWords(option.label, SIZE) + (option.icon ? 35 : 14),
              minHeight: 36,
              flexDirection: 'row',
              alignItems: 'center',
              justifyContent: 'center',
              gap: 6,
              paddingHorizontal: 4,
              borderRadius: 8,
              borderWidth: 1,
              borderColor: chosen ? colors['color-border-strong'] : 'transparent',
              backgroundColor: chosen ? colors['color-surface'] : 'transparent',
            }}
          >
            {option.icon && <option.icon size={15} color={colors[ink]} />}
            <Text
              size={SIZE}
              weight={chosen ? 'bold' : 'medium'}
              color={ink}
              numberOfLines={linesOf(1)}
              style={{ flexShrink: 1, textAlign: 'center' }}
            >
              {option.label}
            </Text>
          </Tappable>
        );
      })}
    </View>
  );
}
