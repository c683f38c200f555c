import { useQuery } from '@tanstack/react-query';

import { PRODK } from '@/client/cache/queryKeys';
import { useDecision, useAddition } from '@/client/cache/useWrite';
import { selling } from '@/client/register/useCatalog';

import { deletePriceLevel, fetchPriceLevels, savePriceLevel } from './priceLevels';

/** For the screens that offer levels to choose from: without an answer they offer none. */
export function usePriceLevels() {
  return useQuery({
    queryKey: PRODK.levels,
    queryFn: () => fetchPriceLevels().catch(() => []),
    staleTime: 300_000,
  });
}

/** For the screen that keeps the levels, which tells of a failure. */
export function usePriceLevelList() {
  return useQuery({ queryKey: PRODK.levelList, queryFn: fetchPriceLevels, staleTime: 30_000 });
}

/** Products carry their price on each level. */
const CHANGED = [PRODK.levelList, PRODK.levels, PRODK.all];

export function useSavePriceLevel() {
  return useAddition('price level', selling(savePriceLevel), CHANGED, (_, { id }) =>
    id === undefined ? 'Price level created' : 'Price level updated',
  );
}

export function useDeletePriceLevel() {
  return useDecision(selling(deletePriceLevel), CHANGED, 'Price level deleted');
}
