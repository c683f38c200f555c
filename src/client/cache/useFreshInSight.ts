import type { Query, QueryKey } from '@tanstack/react-query';
import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';

import { isFromFuture, queryClient } from './queryClient';

/** For screens that stay open below others: someone who returns sees what has happened in the meantime. */
export function useFreshInSight(queryKey: QueryKey, freshMs: number, enabled = true): void {
  useFocusEffect(
    useCallback(() => {
      if (enabled) refreshOutdated(queryKey, freshMs);
    }, [queryKey, freshMs, enabled]),
  );
}

/**
 * Refreshes at once after any write on this device, because a sale changes figures and stock; otherwise once the data
 * is older than this. With a whole family, what isn't visible is read again when it is next shown.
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
