import { useState } from 'react';

import { updatePassword, type NewSecret } from '@/client/admin/profile';
import { useWrite } from '@/client/cache/useWrite';
import { Button } from '@/kit/controls/Button';
import { SecretField } from '@/kit/fields/SecretField';
import { Field } from '@/kit/fields/Field';
import { Section } from '@/kit/settings/Section';

import { isCompleteSecret, SHORTEST_SECRET } from './accountRules';

const EMPTY: NewSecret = { current: '', next: '', confirmation: '' };

export function SecretSection({ method }: { method: 'pin' | 'password' }) {
  const pin = method === 'pin';
  const noun = pin ? 'PIN' : 'password';
  const [secret, setSecret] = useState(EMPTY);
  const { mutate, isPending } = useWrite(updatePassword, [], pin ? 'PIN updated' : 'Password updated');
  const { next, confirmation } = secret;

  const field = (part: keyof NewSecret) => (
    <SecretField
      method={method}
      maxLength={pin ? 6 : 120}
      value={secret[part]}
      onChangeText={(text) => setSecret((before) => ({ ...before, [part]: text }))}
    />
  );
  return (
    <Section
      title={pin ? 'Sign-in PIN' : 'Password'}
      sub="Used to unlock this device. No email code is needed offline."
    >
      <Field label={`Current ${noun}`} req>
        {field('current')}
      </Field>
      <Field label={`New ${noun}`} req hint={`At least ${SHORTEST_SECRET[method]} ${pin ? 'digits' : 'characters'}.`}>
        {field('next')}
      </Field>
      <Field
        label={`Confirm new ${noun}`}
        req
        error={confirmation !== '' && confirmation !== next ? `The two ${noun}s do not match.` : null}
      >
        {field('confirmation')}
      </Field>
      <Button
        label={`Change ${noun}`}
        loading={isPending}
        disabled={!isCompleteSecret(secret, method)}
        onPress={() => mutate(secret, { onSuccess: () => setSecret(EMPTY) })}
      />
    </Section>
  );
}
