import type { PropsWithChildren } from 'react';
import { View } from 'react-native';

import { Hint } from './Hint';
import { Label } from './Label';
import { Text } from '@/kit/Text';

interface FieldProps extends PropsWithChildren {
  label: string;
  req?: boolean;
  opt?: boolean;
  hint?: string;
  /** Takes the place of the hint. */
  error?: string | null;
}

/** A control with its label above and its hint or error below. */
export function Field({ label, req, opt, hint = '', error, children }: FieldProps) {
  return (
    <View style={{ gap: 5 }}>
      <Label text={label} req={req} opt={opt} />
      {children}
      {error ? (
        <Text size={11} weight="bold" color="color-danger" accessibilityRole="alert">
          {error}
        </Text>
      ) : (
        hint !== '' && <Hint>{hint}</Hint>
      )}
    </View>
  );
}
