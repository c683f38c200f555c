import { View } from 'react-native';

import { AlertText } from '@/kit/AlertText';
import { Figure } from '@/kit/Figure';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';
import { peso } from '@/rules/fmt';
import { grouped } from '@/rules/money';

import { AmountInput } from '@/kit/fields/AmountInput';
import type { NumberInputProps } from '@/kit/fields/NumberInput';
import { amountText } from './payment';
import { SectionLabel } from './SectionLabel';
import { isSameAmount } from './tenders';

interface AmountFieldProps extends Pick<NumberInputProps, 'undo'> {
  label: string;
  /** The typed text, and its meaning. */
  value: string;
  amount: number | null;
  onChange: (text: string) => void;
  /** The amount that would settle the sale. */
  exact: number;
  onExact?: () => void;
  error?: string;
  /** Amounts to choose from. */
  quick: readonly number[];
}

export function AmountField({ label, value, amount, onChange, undo, exact, onExact, error, quick }: AmountFieldProps) {
  const colors = useThemeColors();
  return (
    <View style={{ gap: 8 }}>
      <SectionLabel
        text={label}
        right={
          <Tappable hitSlop={12} onPress={onExact ?? (() => onChange(amountText(exact)))}>
            <Text size={12.5} weight="semibold" color="color-brand">
              {`Exact ${peso(exact)}`}
            </Text>
          </Tappable>
        }
      />
      <AmountInput
        accessibilityLabel={label}
        bad={error !== undefined}
        value={value}
        onChangeText={onChange}
        undo={undo}
      />
      {error !== undefined && <AlertText size={12.5}>{error}</AlertText>}
      {quick.length > 0 && (
        <View style={{ flexDirection: 'row', gap: 8 }}>
          {quick.map((sum) => {
            const chosen = isSameAmount(amount ?? 0, sum);
            return (
              <Tappable
                key={sum}
                repeats
                chosen={chosen}
                onPress={() => onChange(String(sum))}
                style={{
                  flex: 1,
                  minHeight: 44,
                  alignItems: 'center',
                  justifyContent: 'center',
                  borderRadius: 10,
                  borderWidth: 1,
                  borderColor: colors[chosen ? 'color-brand' : 'color-input-border'],
                  backgroundColor: colors[chosen ? 'color-brand-soft' : 'color-input-bg'],
                }}
              >
                <Figure size={14} weight="bold" numberOfLines={1} style={{ flexShrink: 1 }}>
                  {grouped(String(sum))}
                </Figure>
              </Tappable>
            );
          })}
        </View>
      )}
    </View>
  );
}
