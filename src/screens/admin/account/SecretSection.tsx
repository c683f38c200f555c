/*
 * Changes a device's PIN, a device's password or the password of a server account, all with one
 * form. The kind picks the wording, the lengths and whether an emailed code is needed. Every part
 * of the draft starts empty, `isCompleteSecret` decides when it may be saved, and the write gets
 * the whole draft, the current secret included.
 */
import { updatePassword, type NewSecret } from '@/client/admin/profile';
import { UNSEEN, useWrite } from '@/client/cache/useWrite';
import { Button } from '@/kit/controls/Button';
import { ChainedFields } from '@/kit/fields/ChainedFields';
import { Field } from '@/kit/fields/Field';
import { SecretField } from '@/kit/fields/SecretField';
import { textOf } from '@/kit/form/textOf';
import { useForm } from '@/kit/form/useForm';
import { Section } from '@/kit/settings/Section';

import { isCompleteSecret, SHORTEST_SECRET, type SecretKind } from './accountRules';
import { CodeStep } from './CodeStep';

/**
 * Serves both as the start of the form and as its next content, so no typed secret is carried over
 * after a change.
 */
const EMPTY: NewSecret = { current: '', next: '', confirmation: '', otp: '' };

export function SecretSection({ kind }: { kind: SecretKind }) {
  // Only two methods of typing exist: 'account' is typed as a password too, and differs by its
  // minimum length and its code.
  const pin = kind === 'pin';
  const method = pin ? 'pin' : 'password';
  const noun = pin ? 'PIN' : 'password';
  const form = useForm({
    name: 'secret',
    secret: true,
    start: EMPTY,
    write: useWrite(updatePassword, UNSEEN, pin ? 'PIN updated' : 'Password updated'),
    next: () => EMPTY,
  });
  const { next, confirmation } = form.draft;
  // For a PIN or a device password, `CodeStep` is not drawn and `otp` stays empty, which the rule
  // accepts for those kinds.
  const isComplete = isCompleteSecret(form.draft, kind);

  // Called as a plain function, not used as a component: a component defined in here would be a
  // new type on each render, and React would remount the input and lose the focus while typing.
  // With the minimum of 4, the limit of 6 gives PINs of four to six digits.
  const field = (part: keyof NewSecret) => (
    <SecretField account={kind === 'account'} method={method} maxLength={pin ? 6 : 120} {...textOf(form, part).input} />
  );
  return (
    <Section
      title={pin ? 'Sign-in PIN' : 'Password'}
      sub={
        kind === 'account'
          ? 'A code is emailed to confirm the change.'
          : 'Used to unlock this device. No email code is needed offline.'
      }
    >
      <ChainedFields onEnd={isComplete ? form.save : undefined}>
        <Field label={`Current ${noun}`} req>
          {field('current')}
        </Field>
        <Field label={`New ${noun}`} req hint={`At least ${SHORTEST_SECRET[kind]} ${pin ? 'digits' : 'characters'}.`}>
          {field('next')}
        </Field>
        <Field
          label={`Confirm new ${noun}`}
          req
          error={confirmation !== '' && confirmation !== next ? `The two ${noun}s do not match.` : null}
        >
          {field('confirmation')}
        </Field>
        {kind === 'account' && <CodeStep purpose="password" form={form} />}
      </ChainedFields>
      <Button label={`Change ${noun}`} loading={form.busy} disabled={!isComplete} onPress={form.save} />
    </Section>
  );
}
