import type { ComponentProps } from 'react';

import { Input } from '@/kit/fields/Input';
import { digits } from '@/rules/digits';

interface SecretInputProps extends ComponentProps<typeof Input> {
  method: 'pin' | 'password';
}

/** A PIN takes digits only, and no more than it may have. */
export function SecretInput({ method, ...rest }: SecretInputProps) {
  const pin = method === 'pin';
  return (
    <Input
      large
      secureTextEntry
      autoCapitalize="none"
      autoCorrect={false}
      autoComplete="off"
      importantForAutofill="no"
      keyboardType={pin ? 'number-pad' : 'default'}
      {...(pin && { maxLength: 6, shape: digits })}
      {...rest}
    />
  );
}
