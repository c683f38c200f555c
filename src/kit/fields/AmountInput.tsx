import { View } from 'react-native';

import { Figure } from '@/kit/Figure';
import { FIGURES } from '@/kit/theme/typeface';
import { currencySymbol } from '@/rules/displayPrefs';
import { decimalDigits } from '@/rules/decimalDigits';

import { NumberInput, type NumberInputProps } from './NumberInput';

const SIZE = 22;
const SIDE = 16;
const EMPTY = '0.00';
/** Millions must fit, too. */
const LARGEST = 1.5;

interface AmountInputProps extends Pick<
  NumberInputProps,
  'bad' | 'autoFocus' | 'editable' | 'returnKeyType' | 'onSubmitEditing' | 'undo'
> {
  accessibilityLabel?: string;
  /** Pesos as they were typed; `readNumber` reads them. */
  value: string;
  onChangeText: (text: string) => void;
}

/** Cash that is handed over or counted: large digits with the currency right before them. */
export function AmountInput({ value, ...rest }: AmountInputProps) {
  return (
    <View>
      <NumberInput
        {...rest}
        large
        maxFontSizeMultiplier={LARGEST}
        value={value}
        placeholder={EMPTY}
        shape={decimalDigits}
        style={{ height: 56, paddingHorizontal: SIDE, textAlign: 'right', fontSize: SIZE, fontFamily: FIGURES.bold }}
      />
      <View
        aria-hidden
        importantForAccessibility="no-hide-descendants"
        style={{
          position: 'absolute',
          top: 0,
          bottom: 0,
          left: SIDE,
          right: SIDE,
          flexDirection: 'row',
          alignItems: 'center',
          justifyContent: 'flex-end',
          gap: 6,
          pointerEvents: 'none',
        }}
      >
        <Figure size={16} maxFontSizeMultiplier={LARGEST} color="color-text-subtle">
          {currencySymbol().trim()}
        </Figure>
        {/* Takes the room of the digits, so that the currency stands beside them. */}
        <Figure
          size={SIZE}
          maxFontSizeMultiplier={LARGEST}
          weight="bold"
          numberOfLines={1}
          style={{ flexShrink: 1, opacity: 0 }}
        >
          {value || EMPTY}
        </Figure>
      </View>
    </View>
  );
}
