import { FormText, type FormTextProps } from './FormText';

/** An e-mail address of a form. */
export function FormEmail<Name extends string>(props: FormTextProps<Name>) {
  return <FormText keyboardType="email-address" autoCapitalize="none" autoCorrect={false} {...props} />;
}
