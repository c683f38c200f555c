import type { ReactNode } from 'react';
import { View, type StyleProp, type ViewStyle } from 'react-native';

import { useThemeColors } from '@/kit/theme/tokens';

import { PlainInput, type PlainInputProps } from './PlainInput';
import { useFocusBorder } from './useFocusBorder';

export interface BoxedInputProps extends Omit<PlainInputProps, 'style'> {
  /** Shown at the start of the box. */
  before?: ReactNode;
  /** Shown at the end of the box. */
  children?: ReactNode;
  /** The style of the outer box. */
  style?: StyleProp<ViewStyle>;
}

/** A field that shares its box with an icon or with buttons. */
export function BoxedInput({ before, children, style, ...rest }: BoxedInputProps) {
  const colors = useThemeColors();
  const { handlers, border } = useFocusBorder(rest);
  return (
    <View
      style={[
        {
          height: 44,
          flexDirection: 'row',
          alignItems: 'center',
          gap: 8,
          paddingHorizontal: 12,
          borderRadius: 8,
          backgroundColor: colors['color-input-bg'],
        },
        border,
        style,
      ]}
    >
      {before}
      <PlainInput
        autoCorrect={false}
        {...rest}
        {...handlers}
        style={{ flex: 1, minWidth: 0, height: 42, fontSize: 14 }}
      />
      {children}
    </View>
  );
}
