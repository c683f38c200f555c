import type { QueryKey } from '@tanstack/react-query';

import { queryClient } from './queryClient';

/**
 * Reads again what comes back into sight: at once after any write of this device, for a sale changes figures and
 * stock, and else once it is older than that.
 */
export function refreshOutdated(queryKey: QueryKey, freshMs: number): void {
  const readAt = queryClient.getQueryState(queryKey)?.dataUpdatedAt ?? 0;
  if (readAt === 0) return;
  const writes = queryClient.getMutationCache().getAll();
  const isOutdated = Date.now() - readAt > freshMs || writes.some(({ state }) => state.submittedAt > readAt);
  if (isOutdated) void queryClient.refetchQueries({ queryKey, exact: true }, { cancelRefetch: false });
}
