import { useQuery } from '@tanstack/react-query';

import { POSK } from '@/client/cache/queryKeys';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';

import { listQueuedSales } from './offlineSales';

/** The sales of this workspace that wait on this device, oldest first. */
export function useQueuedSales() {
  const tenant = useTerminalAuth((session) => session.tenant);
  return useQuery({ queryKey: POSK.queued(tenant ?? ''), queryFn: listQueuedSales, staleTime: 0 });
}
