import { STOCKK } from '@/client/cache/queryKeys';
import { useFreshInSight } from '@/client/cache/useFreshInSight';
import { useListQuery } from '@/client/cache/useListQuery';

import { fetchMovements, type MovementFilter } from './movements';

const FRESH = 30_000;

export function useMovements(filter: MovementFilter, enabled = true) {
  const queryKey = STOCKK.movements(filter);
  const movements = useListQuery({
    queryKey,
    queryFn: () => fetchMovements(filter),
    enabled,
    staleTime: FRESH,
  });
  useFreshInSight(queryKey, FRESH, enabled);
  return movements;
}
