import { STOCKK } from '@/client/cache/queryKeys';
import { useListQuery } from '@/client/cache/useListQuery';

import { fetchLowStockCount, fetchStockLevels, type StockFilter } from './stockLevels';

export function useStockLevels(search: string, filter: StockFilter, page: number) {
  return useListQuery({
    queryKey: STOCKK.list(search, filter, page),
    queryFn: () => fetchStockLevels({ search, filter, page }),
  });
}

export function useLowStockCount() {
  return useListQuery({ queryKey: STOCKK.counts, queryFn: fetchLowStockCount, staleTime: 60_000 });
}
