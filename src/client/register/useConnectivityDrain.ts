import { useEffect } from 'react';

import { shopOf } from '@/client/session/shopOf';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { isLocalBackend } from '@/rules/activeMode';

import { refreshPendingCount } from './offlineSales';
import { sendAndRefresh, watchConnection } from './watchConnection';

/**
 * Watches the connection to the server, and sends the sales that were made without one. In local mode there is none.
 */
export function useConnectivityDrain(): void {
  const signedInTo = useTerminalAuth((session) => session.token && shopOf(session));
  useEffect(() => (isLocalBackend() ? undefined : watchConnection()), []);
  useEffect(() => {
    if (isLocalBackend()) return;
    refreshPendingCount().catch(() => {});
    if (signedInTo) sendAndRefresh();
  }, [signedInTo]);
}
