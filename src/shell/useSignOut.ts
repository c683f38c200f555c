import type { ReactNode } from 'react';

import { useSyncStatus } from '@/client/http/useSyncStatus';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { useConfirm } from '@/kit/sheets/useConfirm';

/**
 * Signs out. It asks first, and refuses while sales of this workspace are waiting to be sent. The screen draws
 * `signOutSheet` once.
 */
export function useSignOut(title = 'Sign Out'): { askToSignOut: () => void; signOutSheet: ReactNode } {
  const signOut = useTerminalAuth((session) => session.signOut);
  const { confirm, confirmSheet } = useConfirm();
  const askToSignOut = () => {
    const { online, awaited } = useSyncStatus.getState();
    // Sales that the server doesn't take stay on this device, for whoever signs in next.
    if (awaited > 0) {
      confirm({
        title: 'Unsent Sales',
        subtitle: 'Account',
        message: `${awaited} sale(s) are still waiting to upload. Reconnect and let them send before signing out.`,
        tone: 'primary',
        confirmLabel: 'OK',
        acknowledgeOnly: true,
      });
      return;
    }
    confirm({
      title,
      subtitle: 'Account',
      message: `You will need to sign in again to use this device.${online ? '' : ' Nobody can do that, or sell here, until the connection is back.'}`,
      confirmLabel: 'Sign out',
      onConfirm: () => void signOut(),
    });
  };
  return { askToSignOut, signOutSheet: confirmSheet };
}
