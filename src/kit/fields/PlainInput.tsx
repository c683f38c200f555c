import type { ComponentProps } from 'react';
import { StyleSheet, TextInput } from 'react-native';

import { useThemeColors } from '@/kit/theme/tokens';
import { TYPEFACE } from '@/kit/theme/typeface';

/** The longest text that a write request may carry. */
const LONGEST_TEXT = 2000;

export type PlainInputProps = ComponentProps<typeof TextInput>;

/** The text input without a box: every field draws its own around it. */
export function PlainInput({ style, multiline, ...rest }: PlainInputProps) {
  const colors = useThemeColors();
  const { fontWeight, ...own } = StyleSheet.flatten(style) ?? {};
  return (
    <TextInput
      maxLength={LONGEST_TEXT}
      placeholderTextColor={colors['color-input-placeholder']}
      {...rest}
      multiline={multiline}
      style={[
        {
          paddingVertical: multiline ? 9 : 0,
          textAlignVertical: multiline ? 'top' : 'center',
          color: colors['color-text'],
          fontFamily: fontWeight === '700' || fontWeight === 'bold' ? TYPEFACE.bold : TYPEFACE.regular,
          fontSize: 13.5,
          // The browser's own focus ring; the border of the field shows the focus.
          outlineWidth: 0,
          outlineStyle: 'solid',
        },
        own,
      ]}
    />
  );
}
