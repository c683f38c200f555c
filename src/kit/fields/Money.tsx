import { View } from 'react-native';

import { Figure } from '@/kit/Figure';
import { useThemeColors } from '@/kit/theme/tokens';
import { FIGURES } from '@/kit/theme/typeface';
import { currencySymbol } from '@/rules/displayPrefs';

import { FIELD_HEIGHT } from './fieldHeight';
import { NumberInput, type NumberInputProps } from './NumberInput';

export interface MoneyProps extends Pick<NumberInputProps, 'shape' | 'undo'> {
  /** Pesos as they were typed; `readNumber` reads them when the form is saved. */
  value: string;
  onChangeText: (text: string) => void;
  bad?: boolean;
  bold?: boolean;
  small?: boolean;
  height?: number;
  editable?: boolean;
  borderColor?: string;
  placeholder?: string;
  accessibilityLabel?: string;
}

export function Money({
  bad = false,
  bold = false,
  small = false,
  height = FIELD_HEIGHT,
  editable = true,
  borderColor,
  placeholder = '0.00',
  ...rest
}: MoneyProps) {
  const colors = useThemeColors();
  const symbol = currencySymbol().trim();
  const wider = 9 * (symbol.length - 1);
  return (
    <View style={{ justifyContent: 'center' }}>
      <NumberInput
        {...rest}
        mono
        bad={bad}
        editable={editable}
        placeholder={placeholder}
        style={[
          {
            height,
            paddingLeft: (small ? 20 : 24) + wider,
            paddingRight: small ? 8 : 11,
            textAlign: 'right',
            fontFamily: FIGURES[bold ? 'bold' : 'regular'],
          },
          small && { fontSize: 12.5 },
          !editable && { backgroundColor: colors['color-surface-raised'] },
          borderColor !== undefined && !bad && { borderColor },
        ]}
      />
      <View aria-hidden style={{ position: 'absolute', left: small ? 9 : 11, pointerEvents: 'none' }}>
        <Figure size={small ? 11 : 12} color="color-text-subtle">
          {symbol}
        </Figure>
      </View>
    </View>
  );
}
