import { digits } from '@/rules/digits';

import { Input, type InputProps } from './Input';

export interface SecretFieldProps extends Omit<InputProps, 'shape' | 'mono' | 'multiline'> {
  /** What people sign in with. A PIN takes digits alone. */
  method?: 'pin' | 'password';
  /** The only field of its question: centred, with room between the dots. */
  alone?: boolean;
}

/** Hides a PIN or a password while it is typed. */
export function SecretField({
  method = 'pin',
  alone = false,
  maxLength,
  placeholder,
  style,
  ...rest
}: SecretFieldProps) {
  const showsWords = placeholder !== undefined && !rest.value;
  const kind =
    method === 'pin'
      ? // The field itself would cut off a pasted PIN before its signs are dropped.
        ({ keyboardType: 'number-pad', shape: (typed: string) => digits(typed).slice(0, maxLength ?? 6) } as const)
      : maxLength !== undefined && { maxLength };
  return (
    <Input
      secureTextEntry
      scans="never"
      autoCapitalize="none"
      autoCorrect={false}
      autoComplete="off"
      importantForAutofill="no"
      large={alone}
      placeholder={placeholder ?? (alone ? '••••' : undefined)}
      {...kind}
      {...rest}
      style={[
        alone && { textAlign: 'center', ...(showsWords ? { fontSize: 15 } : { letterSpacing: 8, fontSize: 20 }) },
        style,
      ]}
    />
  );
}
