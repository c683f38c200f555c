import { useEffect } from 'react';

import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { isLocalBackend } from '@/rules/activeMode';

import { refreshPendingCount } from './offlineSales';
import { sendAndRefresh, watchLine } from './watchLine';

/** Watches the line to the server, and sends the sales that were made without one. In local mode there is none. */
export function useConnectivityDrain(): void {
  const signedInTo = useTerminalAuth(({ token, tenant, branchId }) => token && `${tenant ?? ''}/${branchId ?? ''}`);
  useEffect(() => (isLocalBackend() ? undefined : watchLine()), []);
  useEffect(() => {
    if (isLocalBackend()) return;
    refreshPendingCount().catch(() => {});
    if (signedInTo) sendAndRefresh();
  }, [signedInTo]);
}
