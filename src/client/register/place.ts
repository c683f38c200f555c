import { shopOf } from '@/client/session/shopOf';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { isLocalBackend } from '@/rules/activeMode';

import type { SalePlace } from './OfflineStore';

/** The server's shop in which this device sells, or null: in local mode no sale waits to be sent. */
export function salePlace(): SalePlace | null {
  const { tenant, branchId } = useTerminalAuth.getState();
  return tenant === null || isLocalBackend() ? null : { workspace: tenant, branchId: branchId ?? '' };
}

/** The workspace whose sales may be sent now, or null while nobody is signed in. */
export function uploadWorkspace(): string | null {
  return useTerminalAuth.getState().token === null ? null : (salePlace()?.workspace ?? null);
}

/** The shop whose catalogue the session reads, or null without a session. */
export function cataloguePlace(): string | null {
  const session = useTerminalAuth.getState();
  if (session.token === null) return null;
  return isLocalBackend() ? (session.branchId ?? '') : shopOf(session);
}
