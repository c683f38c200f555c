/*
 * Puts together the account page from separate sections for the name, the email and the secret.
 * The session's user and the kind of backend decide which sections appear and which rules the
 * secret follows; each section then saves its own changes.
 */
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { Note } from '@/kit/display/Note';
import { SettingsPage } from '@/kit/settings/SettingsPage';
import { isLocalBackend } from '@/rules/activeMode';
import { OnlineScreen } from '@/shell/OnlineScreen';

import { EmailSection } from './EmailSection';
import { NameSection } from './NameSection';
import { SecretSection } from './SecretSection';

export function AccountScreen() {
  return (
    <OnlineScreen title="My account">
      <AccountSections />
    </OnlineScreen>
  );
}

function AccountSections() {
  const user = useTerminalAuth((session) => session.user);
  if (!user) return null;
  // A local account has no email section, and its secret is of the user's own method, or a
  // password where none is recorded. Elsewhere the kind is 'account', for which `SecretSection`
  // also asks for an emailed code.
  const local = isLocalBackend();
  return (
    <SettingsPage>
      {local && (
        <Note
          tone="info"
          text="Offline account: it has a name and a sign-in PIN or password only. Changes need no email code."
        />
      )}
      <NameSection user={user} />
      {!local && <EmailSection current={user.email} />}
      <SecretSection kind={local ? (user.secret_method ?? 'password') : 'account'} />
    </SettingsPage>
  );
}
