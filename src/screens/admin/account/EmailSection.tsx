/*
 * Changes the address a person logs in with. The draft holds the new address and the code sent to
 * the current one, and `isNewEmail` must accept both before anything can be saved. A successful
 * save ends the session, because the next login has to use the new address.
 */
import { updateEmail } from '@/client/admin/profile';
import { quietly, UNSEEN, useWrite } from '@/client/cache/useWrite';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { Button } from '@/kit/controls/Button';
import { ChainedFields } from '@/kit/fields/ChainedFields';
import { FormEmail } from '@/kit/form/FormEmail';
import { useForm } from '@/kit/form/useForm';
import { Section } from '@/kit/settings/Section';
import { Text } from '@/kit/Text';
import { notify } from '@/platform/notices';

import { isNewEmail } from './accountRules';
import { CodeStep } from './CodeStep';

export function EmailSection({ current }: { current: string }) {
  const form = useForm({
    name: 'email',
    start: { email: '', otp: '' },
    write: useWrite(updateEmail, UNSEEN, quietly),
    onSaved: signOut,
  });
  // Guards both ways to save, the button and the end of the last field, so finishing the fields
  // with a code of five digits sends nothing.
  const complete = isNewEmail(form.draft);
  return (
    <Section title="Login email" sub={`Currently ${current || '—'}. A code is sent to the current address.`}>
      <ChainedFields onEnd={complete ? form.save : undefined}>
        <FormEmail req form={form} name="email" label="New email" />
        <CodeStep purpose="email" form={form} />
      </ChainedFields>
      <Button label="Change email" loading={form.busy} disabled={!complete} onPress={form.save} />
      <Text size={12} color="color-text-muted">
        You will be signed out and must log in with the new email.
      </Text>
    </Section>
  );
}

/**
 * The order matters: the session ends first, and the timeout lets the notice start only after the
 * running code has finished. Shown directly, it could be lost with the pages that are closing.
 */
function signOut(): void {
  useTerminalAuth.getState().endSession();
  // Notices belong to the pages of a session and disappear with them.
  setTimeout(() => notify('success', 'Email updated. Sign in again.'));
}
