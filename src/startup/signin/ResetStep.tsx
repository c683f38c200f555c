import { useState } from 'react';

import { useDb } from '@/devicedb/dbContext';
import { Button } from '@/kit/controls/Button';
import { Note } from '@/kit/display/Note';
import { Input } from '@/kit/fields/Input';
import { Field } from '@/kit/fields/Field';
import { findOwnerToRecover, groupRecoveryCode, isWholeRecoveryCode } from '@/localapi/people/ownerRecovery';
import { FailureLine } from '@/startup/FailureLine';

import { useAttempt } from '@/startup/useAttempt';

interface ResetStepProps {
  /** A recovery code is kept on this device. */
  resettable: boolean;
  onReset: (ownerId: string) => void;
  onBack: () => void;
}

export function ResetStep({ resettable, onReset, onBack }: ResetStepProps) {
  const db = useDb();
  const [code, setCode] = useState('');
  const { busy, failure, attempt } = useAttempt();

  const check = async () => {
    const owner = await findOwnerToRecover(db, code);
    if (!owner) return 'Incorrect recovery code.';
    onReset(owner.id);
    return undefined;
  };
  const whole = isWholeRecoveryCode(code);
  const submit = () => void attempt(check);

  return (
    <>
      {resettable ? (
        <>
          <Field
            label="Recovery code"
            hint="The 12 letters and digits that were written down when the owner signed in."
          >
            <Input
              large
              autoFocus
              autoCapitalize="characters"
              autoCorrect={false}
              autoComplete="off"
              placeholder="XXXX-XXXX-XXXX"
              shape={groupRecoveryCode}
              value={code}
              onChangeText={setCode}
              onSubmitEditing={whole ? submit : undefined}
            />
          </Field>
          <FailureLine text={failure} />
          <Button label={busy ? 'Checking…' : 'Reset owner sign-in'} disabled={busy || !whole} onPress={submit} />
        </>
      ) : (
        <Note text="No recovery code is kept on this device, so the owner’s sign-in can’t be reset. The owner gets a code after the next sign-in." />
      )}
      <Button variant="ghost" label="Back to sign in" onPress={onBack} />
    </>
  );
}
