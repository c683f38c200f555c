import { useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';

import { SEARCHK } from '@/client/cache/queryKeys';
import { fetchGlobalSearch } from '@/client/reports/globalSearch';

import { searchTypes } from './searchTypes';
import { useSearchUi } from './searchUi';

const PAUSE_MS = 300;
const SHORTEST = 2;

/** What the open search has found so far. */
export function useGlobalSearch() {
  const { q, settled, tab, settle } = useSearchUi();
  const typed = q.trim();
  useEffect(() => {
    const pause = setTimeout(() => settle(typed), PAUSE_MS);
    return () => clearTimeout(pause);
  }, [typed, settle]);

  const ready = settled.length >= SHORTEST;
  const results = useResults(tab, ready);
  const all = useResults('all', ready && tab !== 'all');
  const groupsOfAll = (tab === 'all' ? undefined : all.data) ?? results.data;
  const counts = new Map(groupsOfAll?.map(({ type, count }) => [type, count]));

  const groups = searchTypes().flatMap((type) => {
    const group = results.data?.find((found) => found.type === type.key);
    return group && group.rows.length > 0 ? [{ ...type, ...group }] : [];
  });
  const isTyped = typed.length >= SHORTEST;
  return {
    settled,
    isTyped,
    groups,
    counts,
    total: ready ? [...counts.values()].reduce((sum, count) => sum + count, 0) : 0,
    searching: isTyped && (typed !== settled || results.isFetching),
    error: results.data ? null : results.error,
    refetch: results.refetch,
  };
}

function useResults(tab: string, enabled: boolean) {
  const text = useSearchUi((ui) => ui.settled);
  return useQuery({
    queryKey: SEARCHK.results(text, tab),
    queryFn: ({ signal }) => fetchGlobalSearch({ text, type: tab === 'all' ? undefined : tab }, signal),
    enabled,
    staleTime: 15_000,
  });
}

export type FoundGroup = ReturnType<typeof useGlobalSearch>['groups'][number];
