import { useQuery } from '@tanstack/react-query';

import { STOCKK } from '@/client/cache/queryKeys';
import { useFreshInSight } from '@/client/cache/useFreshInSight';
import { useListQuery } from '@/client/cache/useListQuery';

import { fetchLowStockCount, fetchStockLevels, type StockFilter } from './stockLevels';

export function useStockLevels(search: string, filter: StockFilter, page: number) {
  const queryKey = STOCKK.list(search, filter, page);
  const levels = useListQuery({
    queryKey,
    queryFn: () => fetchStockLevels({ search, filter, page }),
    staleTime: 30_000,
  });
  useFreshInSight(queryKey, 30_000);
  return levels;
}

export function useLowStockCount() {
  const counts = useQuery({ queryKey: STOCKK.counts, queryFn: fetchLowStockCount, staleTime: 60_000 });
  useFreshInSight(STOCKK.counts, 60_000);
  return counts;
}
