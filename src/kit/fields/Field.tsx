import type { PropsWithChildren } from 'react';
import { View } from 'react-native';

import { AlertText } from '@/kit/AlertText';

import { Hint } from './Hint';
import { Label } from './Label';
import { FieldLabelContext } from './useFieldLabel';

export interface FieldProps extends PropsWithChildren {
  label: string;
  req?: boolean;
  opt?: boolean;
  hint?: string;
  /** Shown in place of the hint. */
  error?: string | null;
}

/** A control with its label above, which screen readers use as well, and its hint or error below. */
export function Field({ label, req, opt, hint = '', error, children }: FieldProps) {
  return (
    <View style={{ gap: 5 }}>
      <Label text={label} req={req} opt={opt} />
      <FieldLabelContext value={label}>{children}</FieldLabelContext>
      {error ? (
        <AlertText size={11} weight="bold">
          {error}
        </AlertText>
      ) : (
        hint !== '' && <Hint>{hint}</Hint>
      )}
    </View>
  );
}
