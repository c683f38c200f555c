import { shopOf } from '@/client/session/shopOf';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { isLocalBackend } from '@/rules/activeMode';

import type { SalePlace } from './OfflineStore';

/** Where this device sells to a server, or null: in local mode no sale waits to be sent. */
export function salePlace(): SalePlace | null {
  const { tenant, branchId } = useTerminalAuth.getState();
  return tenant === null || isLocalBackend() ? null : { workspace: tenant, branchId: branchId ?? '' };
}

/** Whose sales may be sent now, or null while nobody is signed in. */
export function uploadWorkspace(): string | null {
  return useTerminalAuth.getState().token === null ? null : (salePlace()?.workspace ?? null);
}

/** Whose catalogue the session reads, or null while there is none. */
export function cataloguePlace(): string | null {
  const session = useTerminalAuth.getState();
  if (session.token === null) return null;
  return isLocalBackend() ? (session.branchId ?? '') : shopOf(session);
}
