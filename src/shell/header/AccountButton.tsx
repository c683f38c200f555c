import { userDisplayName } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { InitialsBadge } from '@/kit/display/InitialsBadge';
import { Tappable } from '@/kit/Tappable';
import { useShellUi } from '@/shell/menu/shellUi';

/** Opens the sheet of who is signed in. */
export function AccountButton() {
  const name = useTerminalAuth(({ user }) => userDisplayName(user));
  const setSheet = useShellUi((ui) => ui.setSheet);
  return (
    <Tappable accessibilityLabel="Account" hitSlop={6} onPress={() => setSheet('account')}>
      <InitialsBadge name={name} size={32} solid />
    </Tappable>
  );
}
