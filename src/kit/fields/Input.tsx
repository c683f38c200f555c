import { useThemeColors } from '@/kit/theme/tokens';

import { FIELD_HEIGHT } from './fieldHeight';
import { PlainInput, type PlainInputProps } from './PlainInput';
import { useFocusBorder } from './useFocusBorder';

export interface InputProps extends PlainInputProps {
  bad?: boolean;
  /** The smaller digits of amounts and codes. */
  mono?: boolean;
  large?: boolean;
}

export function Input({ bad = false, mono = false, large = false, style, ...rest }: InputProps) {
  const colors = useThemeColors();
  const { focused, handlers, border } = useFocusBorder(rest, bad);
  const box = large
    ? { height: 48, borderRadius: 8, paddingHorizontal: 16, fontSize: 15 }
    : { height: FIELD_HEIGHT, borderRadius: 9, paddingHorizontal: 11, fontSize: mono ? 13 : 13.5 };
  return (
    <PlainInput
      {...rest}
      {...handlers}
      // Android selects everything once more when a field with the focus grows or moves: the next digit would replace it.
      selectTextOnFocus={rest.selectTextOnFocus && !focused}
      selects={rest.selectTextOnFocus}
      aria-invalid={bad}
      style={[{ ...box, ...border, backgroundColor: colors['color-input-bg'] }, style]}
    />
  );
}
