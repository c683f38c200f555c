import { View } from 'react-native';

import { TileRows } from '@/kit/display/TileRows';
import { areLettersHuge, linesOf, wordWidth } from '@/kit/letters';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';

import type { ChoiceOption, ChoiceProps } from './choices';

/** Cards of equal width, row by row. The chosen one has the brand colours. */
export function ChoiceCards<Value extends string>({
  options,
  value,
  onChange,
  perRow,
}: ChoiceProps<Value> & { perRow: number }) {
  return (
    <TileRows perRow={areLettersHuge() ? Math.min(2, perRow) : perRow}>
      {options.map((option) => (
        <ChoiceCard
          key={option.value}
          option={option}
          chosen={option.value === value}
          onPress={() => onChange(option.value)}
        />
      ))}
    </TileRows>
  );
}

interface ChoiceCardProps {
  option: ChoiceOption<string>;
  chosen: boolean;
  onPress: () => void;
}

function ChoiceCard({ option, chosen, onPress }: ChoiceCardProps) {
  const { label, hint = '', icon: Icon, tag = '', disabled, spoken } = option;
  const colors = useThemeColors();
  return (
    <Tappable
      role="radio"
      chosen={chosen}
      accessibilityLabel={spoken}
      disabled={disabled}
      onPress={onPress}
      style={{
        flexGrow: 1,
        minHeight: 48,
        justifyContent: 'center',
        gap: 2,
        paddingVertical: 9,
        paddingHorizontal: 12,
        borderRadius: 10,
        borderWidth: 1,
        borderColor: colors[chosen ? 'color-brand' : 'color-input-border'],
        backgroundColor: colors[chosen ? 'color-brand-soft' : 'color-input-bg'],
      }}
    >
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 6 }}>
        {Icon && <Icon size={16} color={colors[chosen ? 'color-brand-strong' : 'color-text-muted']} />}
        <Text
          size={13.5}
          weight="semibold"
          numberOfLines={linesOf(1)}
          // The label takes all the room beside the tag, which wraps below when none is left.
          style={[tag === '' ? { flex: 1 } : { flexGrow: 1, flexShrink: 1 }, { minWidth: wordWidth(label, 13.5) }]}
        >
          {label}
        </Text>
        {tag !== '' && (
          <Text size={9.5} weight="bold" color="color-text-muted">
            {tag}
          </Text>
        )}
      </View>
      {hint !== '' && (
        <Text size={11.5} color="color-text-muted" numberOfLines={linesOf(2)}>
          {hint}
        </Text>
      )}
    </Tappable>
  );
}
