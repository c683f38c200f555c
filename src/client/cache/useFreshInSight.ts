import type { Query, QueryKey } from '@tanstack/react-query';
import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';

import { isFromFuture, queryClient } from './queryClient';

/** For what stays open below other screens: who comes back to it finds what has happened meanwhile. */
export function useFreshInSight(queryKey: QueryKey, freshMs: number, enabled = true): void {
  useFocusEffect(
    useCallback(() => {
      if (enabled) refreshOutdated(queryKey, freshMs);
    }, [queryKey, freshMs, enabled]),
  );
}

/**
 * At once after any write of this device, for a sale changes figures and stock; else once it is older than that. Of a
 * whole family, what isn't in sight is read again when it comes there.
 */
export function refreshOutdated(queryKey: QueryKey, freshMs: number): void {
  const writes = queryClient.getMutationCache().getAll();
  const isOutdated = (query: Query) => {
    const { dataUpdatedAt: readAt } = query.state;
    if (readAt === 0) return false;
    return (
      Date.now() - readAt > freshMs || isFromFuture(query) || writes.some(({ state }) => state.submittedAt > readAt)
    );
  };
  void queryClient.invalidateQueries({ queryKey, predicate: isOutdated }, { cancelRefetch: false });
}
