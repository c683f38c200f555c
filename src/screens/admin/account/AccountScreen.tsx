import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { Note } from '@/kit/display/Note';
import { SettingsPage } from '@/kit/settings/SettingsPage';
import { OnlineScreen } from '@/shell/OnlineScreen';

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
  return (
    <SettingsPage>
      <Note
        tone="info"
        text="Offline account: it has a name and a sign-in PIN or password only. Changes need no email code."
      />
      <NameSection user={user} />
      <SecretSection method={user.secret_method ?? 'password'} />
    </SettingsPage>
  );
}
