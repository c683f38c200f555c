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
    const { online, pending, refused } = useSyncStatus.getState();
    // Refused sales stay on this device, for whoever signs in next.
    const waiting = pending - refused;
    if (waiting > 0) {
      confirm({
        title: 'Unsent Sales',
        subtitle: 'Account',
        message: `${waiting} sale(s) are still waiting to upload. Reconnect and let them send before signing out.`,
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
