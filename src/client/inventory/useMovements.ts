import { STOCKK } from '@/client/cache/queryKeys';
import { useListQuery } from '@/client/cache/useListQuery';
import { fetchProducts } from '@/client/products/products';

import { fetchMovements, type MovementFilter } from './movements';

export function useMovements(filter: MovementFilter, enabled = true) {
  return useListQuery({
    queryKey: STOCKK.movements(filter),
    queryFn: () => fetchMovements(filter),
    enabled,
  });
}

/** Products whose movements can be opened. */
export function useMovedProducts(search: string, page: number) {
  return useListQuery({
    queryKey: STOCKK.moved(search, page),
    queryFn: () => fetchProducts({ search, page, perPage: 30 }),
    enabled: search !== '',
  });
}
