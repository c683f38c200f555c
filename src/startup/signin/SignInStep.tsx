import { useRef, useState } from 'react';
import { View, type TextInput } from 'react-native';

import { useDb } from '@/devicedb/dbContext';
import { Button } from '@/kit/controls/Button';
import { Chip } from '@/kit/controls/Chip';
import { SecretField } from '@/kit/fields/SecretField';
import { SPACE } from '@/kit/theme/spacing';
import type { LocalUser, SessionUser } from '@/localapi/core/SessionUser';
import { verifyUserLogin } from '@/localapi/people/secretChecks';
import { FailureLine } from '@/startup/FailureLine';
import { shopToRescue } from '@/startup/rescue/shopToRescue';

import { PersonLine } from './PersonLine';
import { useSecretAttempt } from './useSecretAttempt';

interface SignInStepProps {
  users: readonly LocalUser[];
  selected: LocalUser | null;
  onSelect: (user: LocalUser) => void;
  onUnlocked: (user: SessionUser) => void;
  onForgotten: () => void;
  /** Called if nobody can sign in, because the data can't be read. */
  onUnreadable: (failure: unknown) => void;
}

export function SignInStep({ users, selected, onSelect, onUnlocked, onForgotten, onUnreadable }: SignInStepProps) {
  const db = useDb();
  const field = useRef<TextInput>(null);
  const [entry, setEntry] = useState('');
  const { busy, rests, failure, forget, attempt } = useSecretAttempt();
  const method = selected?.secretMethod ?? 'pin';
  const noun = method === 'pin' ? 'PIN' : 'password';

  const select = (user: LocalUser) => {
    onSelect(user);
    setEntry('');
    forget();
    // The keyboard may be closed.
    field.current?.blur();
    field.current?.focus();
  };
  const signIn = async () => {
    const user = selected && (await verifyUserLogin(db, selected.id, entry));
    if (user) {
      onUnlocked(user);
      return undefined;
    }
    setEntry('');
    field.current?.focus();
    return `Incorrect ${noun}.`;
  };
  const submit = () =>
    void attempt(() =>
      signIn().catch((error: unknown) => {
        if (shopToRescue(error)) onUnreadable(error);
        throw error;
      }),
    );
  const ready = selected !== null && entry !== '' && !rests;

  return (
    <>
      {users.length > 1 ? (
        <View style={{ flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: SPACE.sm }}>
          {users.map((user) => (
            <Chip
              key={user.id}
              label={user.name}
              height={48}
              selected={user.id === selected?.id}
              onPress={() => select(user)}
              style={{ maxWidth: '100%' }}
            />
          ))}
        </View>
      ) : (
        selected && <PersonLine name={selected.name} />
      )}
      <SecretField
        large
        alone={method === 'pin'}
        // One for each person would lose what they type while a busy phone is only about to hear who they are.
        key={method}
        ref={field}
        autoFocus
        method={method}
        accessibilityLabel={method === 'pin' ? 'PIN' : 'Password'}
        placeholder={method === 'pin' ? 'PIN' : 'Password'}
        value={entry}
        onChangeText={setEntry}
        onSubmitEditing={ready ? submit : undefined}
        blurOnSubmit={false}
        // The room is for the dots.
        style={entry === '' && { letterSpacing: 0, fontSize: 15 }}
      />
      <FailureLine {...failure} />
      <Button label={busy ? 'Signing in…' : 'Sign in'} disabled={busy || !ready} onPress={submit} />
      <Button variant="ghost" label={`Forgot owner ${noun}?`} onPress={onForgotten} />
    </>
  );
}
