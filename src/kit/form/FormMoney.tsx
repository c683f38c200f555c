import { Field } from '@/kit/fields/Field';
import { Money, type MoneyProps } from '@/kit/fields/Money';

import type { FormFieldProps } from './FormText';
import { textOf } from './textOf';

/** An amount of a form with its label. It stays a text until it is sent. */
export function FormMoney<Name extends string>({
  form,
  name,
  atOnce,
  shape,
  ...field
}: FormFieldProps<Name> & Pick<MoneyProps, 'shape'>) {
  const { error, input } = textOf(form, name, atOnce);
  return (
    <Field {...field} error={error}>
      <Money {...input} shape={shape} />
    </Field>
  );
}
