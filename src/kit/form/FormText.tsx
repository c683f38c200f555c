import { useEffect, useRef, type ReactNode } from 'react';
import { View, type TextInput } from 'react-native';

import { Field, type FieldProps } from '@/kit/fields/Field';
import { Input, type InputProps } from '@/kit/fields/Input';

import { textOf, type TextForm } from './textOf';

export interface FormFieldProps<Name extends string> extends Pick<FieldProps, 'label' | 'req' | 'opt' | 'hint'> {
  form: TextForm<Name>;
  /** The name of the field in the draft. */
  name: Name;
  /** Shows what is wrong while somebody types, not only after a try to save. */
  atOnce?: boolean;
}

/** The props that the form sets itself. */
export type Bound = 'ref' | 'value' | 'onChangeText' | 'bad';

export interface FormTextProps<Name extends string> extends FormFieldProps<Name>, Omit<InputProps, Bound | 'children'> {
  /** Shown beside the input. */
  children?: ReactNode;
}

/** A text of a form with its label, and what is wrong with it. */
export function FormText<Name extends string>(props: FormTextProps<Name>) {
  const { form, name, label, req, opt, hint, atOnce, style, children, ...rest } = props;
  const { error, input } = textOf(form, name, atOnce);
  const field = useRef<TextInput>(null);
  const { refused } = form;
  // The button that saves may be far away.
  useEffect(() => {
    if (refused?.field === name) field.current?.focus();
  }, [refused, name]);
  return (
    <Field label={label} req={req} opt={opt} hint={hint} error={error}>
      <View style={{ flexDirection: 'row', gap: 8 }}>
        <Input {...rest} {...input} ref={field} style={[{ flex: 1, minWidth: 0 }, style]} />
        {children}
      </View>
    </Field>
  );
}
