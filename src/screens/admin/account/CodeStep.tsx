/*
 * Adds the emailed code to a form that belongs to the caller. The button requests a code for the
 * given purpose, and the address that comes back both opens the code field and appears in its
 * hint. What is typed goes into the form's `otp`, so the caller's own save sends it.
 */
import { useState } from 'react';

import { requestOtp, sentCodes } from '@/client/admin/profile';
import { UNSEEN, useWrite } from '@/client/cache/useWrite';
import { ownName } from '@/client/session/keptWork';
import { Button } from '@/kit/controls/Button';
import { FormText } from '@/kit/form/FormText';
import type { TextForm } from '@/kit/form/textOf';
import { digits } from '@/rules/digits';

import { CODE_LENGTH } from './accountRules';

interface CodeStepProps {
  purpose: 'email' | 'password';
  form: TextForm<'otp'>;
}

/** Has a code sent to the account's address, and takes it. */
export function CodeStep({ purpose, form }: CodeStepProps) {
  // Read once, when the step is first drawn. An address already kept for this purpose shows the
  // code field at once, so that a code sent earlier can be typed without asking for another.
  const [sentTo, setSentTo] = useState(() => sentCodes.get(ownName(purpose)) ?? null);
  // The result of `requestOtp` is the address itself: it fills this notice and, through
  // `setSentTo`, the hint below.
  const send = useWrite(requestOtp, UNSEEN, (address) => `Code sent to ${address}`);
  return (
    <>
      <Button
        size="sm"
        variant="outline"
        label={sentTo === null ? 'Send code' : 'Resend code'}
        loading={send.isPending}
        onPress={() => send.mutate(purpose, { onSuccess: setSentTo })}
        style={{ alignSelf: 'flex-start' }}
      />
      {sentTo !== null && (
        <FormText
          form={form}
          name="otp"
          label="Verification code"
          hint={`Sent to ${sentTo}`}
          keyboardType="number-pad"
          autoComplete="one-time-code"
          shape={(typed) => digits(typed).slice(0, CODE_LENGTH)}
        />
      )}
    </>
  );
}
