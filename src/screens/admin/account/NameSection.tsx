import { useState } from 'react';

import { updateName } from '@/client/admin/profile';
import { useWrite } from '@/client/cache/useWrite';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { Button } from '@/kit/controls/Button';
import { Input } from '@/kit/fields/Input';
import { Field } from '@/kit/fields/Field';
import { Pair } from '@/kit/fields/Pair';
import { Section } from '@/kit/settings/Section';
import type { AuthUser } from '@/rules/records/AuthUser';

import { isNewName } from './accountRules';

export function NameSection({ user }: { user: AuthUser }) {
  const [first, setFirst] = useState(user.first_name);
  const [last, setLast] = useState(user.last_name);
  const { mutate, isPending } = useWrite(saveName, [], 'Name updated');
  return (
    <Section title="Display name" sub="Shown in the header and on the sales you ring up.">
      <Pair>
        <Field label="First name" req>
          <Input autoCapitalize="words" value={first} onChangeText={setFirst} />
        </Field>
        <Field label="Last name">
          <Input autoCapitalize="words" value={last} onChangeText={setLast} />
        </Field>
      </Pair>
      <Button
        label="Save name"
        loading={isPending}
        disabled={!isNewName({ first, last }, user)}
        onPress={() => mutate({ id: user.id, first, last })}
      />
    </Section>
  );
}

/** Every place that names the signed-in user reads it from the session, where somebody else may be by now. */
async function saveName({ id, first, last }: { id: AuthUser['id']; first: string; last: string }): Promise<void> {
  await updateName({ first, last });
  useTerminalAuth.setState(({ user }) => ({
    user: user?.id === id ? { ...user, first_name: first.trim(), last_name: last.trim() } : user,
  }));
}
