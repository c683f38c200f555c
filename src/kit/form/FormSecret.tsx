import { Field } from '@/kit/fields/Field';
import { SecretField, type SecretFieldProps } from '@/kit/fields/SecretField';

import type { Bound, FormFieldProps } from './FormText';
import { textOf } from './textOf';

type FormSecretProps<Name extends string> = Omit<FormFieldProps<Name>, 'atOnce'> & Omit<SecretFieldProps, Bound>;

/** A PIN or a password of a form with its label. Nobody can see what they type, so a mistake shows at once. */
export function FormSecret<Name extends string>(props: FormSecretProps<Name>) {
  const { form, name, label, req, opt, hint, ...rest } = props;
  const { error, input } = textOf(form, name, form.draft[name] !== '');
  return (
    <Field label={label} req={req} opt={opt} hint={hint} error={error}>
      <SecretField {...rest} {...input} />
    </Field>
  );
}
