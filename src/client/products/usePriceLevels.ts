import { useQuery } from '@tanstack/react-query';

import { PRODK } from '@/client/cache/queryKeys';
import { untilRead } from '@/client/cache/untilRead';
import { useListQuery } from '@/client/cache/useListQuery';
import { useDecision, useAddition } from '@/client/cache/useWrite';
import { selling } from '@/client/register/useCatalog';

import { deletePriceLevel, fetchPriceLevels, savePriceLevel } from './priceLevels';

const LEVELS = { queryKey: PRODK.levels, queryFn: fetchPriceLevels, staleTime: 30_000 };

/** For the screens that offer levels to choose from. */
export function usePriceLevels() {
  return useQuery({ ...LEVELS, refetchInterval: untilRead });
}

/** For the screen that keeps the levels, which tells of a failure. */
export function usePriceLevelList() {
  return useListQuery(LEVELS);
}

/** Products carry their price on each level. */
const CHANGED = [PRODK.levels, PRODK.all];

export function useSavePriceLevel() {
  return useAddition('price level', selling(savePriceLevel), CHANGED, (_, { id }) =>
    id === undefined ? 'Price level created' : 'Price level updated',
  );
}

export function useDeletePriceLevel() {
  return useDecision(selling(deletePriceLevel), CHANGED, 'Price level deleted');
}
