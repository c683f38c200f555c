/*
 * Edits the user's first and last name. The form starts from the session's user, and saving is
 * possible only while `isNewName` finds a real change. After the server call, the session's user
 * is patched too, so what reads the name from there follows without a new login.
 */
import { updateName } from '@/client/admin/profile';
import { UNSEEN, useWrite } from '@/client/cache/useWrite';
import { patchAuthUser } from '@/client/session/patchAuthUser';
import { Button } from '@/kit/controls/Button';
import { ChainedFields } from '@/kit/fields/ChainedFields';
import { Pair } from '@/kit/fields/Pair';
import { FormText } from '@/kit/form/FormText';
import { useForm } from '@/kit/form/useForm';
import { Section } from '@/kit/settings/Section';
import type { AuthUser } from '@/rules/records/AuthUser';

import { isNewName } from './accountRules';

export function NameSection({ user }: { user: AuthUser }) {
  // The draft carries the user's id so that `saveName` patches the user for whom the names were
  // typed.
  const form = useForm({
    name: 'name',
    start: { id: user.id, first: user.first_name, last: user.last_name },
    write: useWrite(saveName, UNSEEN, 'Name updated'),
    // Trimmed as in `saveName`, so the values equal the names stored in the user: ' Ana ' becomes
    // 'Ana' in both places, and `isNewName` then finds nothing left to save.
    next: ({ id, first, last }) => ({ id, first: first.trim(), last: last.trim() }),
  });
  // Compared with the user rather than with the form's start, so a patched name counts as soon as
  // it arrives here.
  const isNew = isNewName(form.draft, user);
  return (
    <Section title="Display name" sub="Shown in the header and on the sales you ring up.">
      <ChainedFields onEnd={isNew ? form.save : undefined}>
        <Pair>
          <FormText req form={form} name="first" label="First name" autoCapitalize="words" />
          <FormText form={form} name="last" label="Last name" autoCapitalize="words" />
        </Pair>
      </ChainedFields>
      <Button label="Save name" loading={form.busy} disabled={!isNew} onPress={form.save} />
    </Section>
  );
}

/**
 * The session is patched only after the update succeeds. If `updateName` rejects, the error passes
 * on to the caller and the old name stays.
 */
async function saveName({ id, first, last }: { id: AuthUser['id']; first: string; last: string }): Promise<void> {
  await updateName({ first, last });
  patchAuthUser(id, { first_name: first.trim(), last_name: last.trim() });
}
