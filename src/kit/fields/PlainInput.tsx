import type { ComponentProps, Ref } from 'react';
import { StyleSheet, TextInput } from 'react-native';

import { useInk } from '@/kit/theme/ink';
import { useThemeColors } from '@/kit/theme/tokens';
import { TYPEFACE } from '@/kit/theme/typeface';
import { useInputName } from '@/platform/useInputName';

import { useFieldChain } from './useFieldChain';
import { useFieldLabel } from './useFieldLabel';
import { useHastyEnter } from './useHastyEnter';
import { useShapedTyping } from './useShapedTyping';

/** The longest text that a write request may carry. */
const LONGEST_TEXT = 2000;

export interface PlainInputProps extends ComponentProps<typeof TextInput> {
  ref?: Ref<TextInput>;
  /** Makes of every typed text the one that is reported and shown. The caret stays behind what was typed last. */
  shape?: (typed: string) => string;
  /** A scanner's Enter counts here as a person's. */
  takesScans?: boolean;
}

const asTyped = (text: string) => text;

/** The text input without a box: every field draws its own around it. */
export function PlainInput({
  ref,
  accessibilityLabel,
  style,
  multiline = false,
  editable = true,
  shape = asTyped,
  takesScans = false,
  onChange,
  onChangeText,
  onSubmitEditing,
  ...rest
}: PlainInputProps) {
  const name = useInputName(useFieldLabel(accessibilityLabel));
  const colors = useThemeColors();
  const placeholder = useInk(colors['color-input-placeholder']);
  const keepCaret = useShapedTyping(shape);
  const { noteKey, isHasty } = useHastyEnter();
  const { field, goOn } = useFieldChain(ref, editable);
  const { fontWeight, ...own } = StyleSheet.flatten(style) ?? {};
  return (
    <>
      {name.element}
      <TextInput
        maxLength={LONGEST_TEXT}
        placeholderTextColor={placeholder}
        blurOnSubmit={goOn && !multiline ? false : undefined}
        {...rest}
        {...name.props}
        ref={field}
        editable={editable}
        onChange={(event) => {
          noteKey();
          keepCaret(event);
          onChange?.(event);
        }}
        onChangeText={(text) => onChangeText?.(shape(text))}
        onSubmitEditing={(event) => {
          // The next scan must not be added to this one.
          if (!takesScans && isHasty()) field.current?.blur();
          else if (onSubmitEditing) onSubmitEditing(event);
          else goOn?.();
        }}
        multiline={multiline}
        style={[
          {
            // Where none is named, Android adds its own.
            paddingHorizontal: 0,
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
    </>
  );
}
