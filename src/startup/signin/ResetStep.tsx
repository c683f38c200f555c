import { useState } from 'react';

import { useDb } from '@/devicedb/dbContext';
import { Button } from '@/kit/controls/Button';
import { Note } from '@/kit/display/Note';
import { Input } from '@/kit/fields/Input';
import { Field } from '@/kit/fields/Field';
import type { LocalUser } from '@/localapi/core/SessionUser';
import { findOwnerToRecover, groupRecoveryCode, isWholeRecoveryCode } from '@/localapi/people/ownerRecovery';
import { BackButton } from '@/startup/BackButton';
import { FailureLine } from '@/startup/FailureLine';

import { PersonLine } from './PersonLine';
import { useSecretAttempt } from './useSecretAttempt';

interface ResetStepProps {
  /** Whose sign-in would be reset. */
  owner: LocalUser | undefined;
  /** A recovery code is kept on this device. */
  resettable: boolean;
  onReset: (owner: LocalUser) => void;
  onBack: () => void;
}

export function ResetStep({ owner, resettable, onReset, onBack }: ResetStepProps) {
  const db = useDb();
  const [code, setCode] = useState('');
  const { busy, rests, failure, attempt } = useSecretAttempt();

  const check = async () => {
    const found = await findOwnerToRecover(db, code, owner?.id);
    if (!found) return 'Incorrect recovery code.';
    onReset(found);
    return undefined;
  };
  const ready = isWholeRecoveryCode(code) && !rests;
  const submit = () => void attempt(check);

  return (
    <>
      {resettable ? (
        <>
          {owner && <PersonLine name={owner.name} />}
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
              onSubmitEditing={ready ? submit : undefined}
            />
          </Field>
          <FailureLine {...failure} />
          <Button label={busy ? 'Checking…' : 'Reset owner sign-in'} disabled={busy || !ready} onPress={submit} />
        </>
      ) : (
        <Note text="No recovery code is kept on this device, so the owner’s sign-in can’t be reset. The owner gets a code after the next sign-in." />
      )}
      <BackButton label="Back to sign in" onPress={onBack} />
    </>
  );
}
