import { Field } from '@/kit/fields/Field';
import { NumberInput, type NumberInputProps } from '@/kit/fields/NumberInput';

import type { Bound, FormFieldProps } from './FormText';
import { textOf } from './textOf';

/** A number of a form with its label. It stays a text until it is sent. */
export function FormNumber<Name extends string>(props: FormFieldProps<Name> & Omit<NumberInputProps, Bound>) {
  const { form, name, label, req, opt, hint, atOnce, ...rest } = props;
  const { error, input } = textOf(form, name, atOnce);
  return (
    <Field label={label} req={req} opt={opt} hint={hint} error={error}>
      <NumberInput {...rest} {...input} />
    </Field>
  );
}
