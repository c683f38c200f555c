import { STOCKK } from '@/client/cache/queryKeys';
import { useListQuery } from '@/client/cache/useListQuery';

import { fetchMovements, type MovementFilter } from './movements';

export function useMovements(filter: MovementFilter, enabled = true) {
  return useListQuery({
    queryKey: STOCKK.movements(filter),
    queryFn: () => fetchMovements(filter),
    enabled,
  });
}
