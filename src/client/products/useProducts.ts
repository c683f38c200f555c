import { useQuery } from '@tanstack/react-query';

import { queryClient } from '@/client/cache/queryClient';
import { PRODK } from '@/client/cache/queryKeys';
import { useListQuery } from '@/client/cache/useListQuery';
import { untilRead } from '@/client/cache/untilRead';
import { useDecision, useWrite, useAddition } from '@/client/cache/useWrite';
import { selling } from '@/client/register/useCatalog';
import { notify } from '@/platform/notices';

import { bulkDeleteProducts, deletionNotice, mergeProducts, type BulkDeleteResult } from './bulkProducts';
import type { PriceLevel } from './priceLevels';
import { deleteProduct, fetchProduct, fetchProducts, saveProduct, type ProductDraft } from './products';

export function useProductList(search: string, categoryId: string, page: number, enabled = true) {
  return useListQuery({
    enabled,
    queryKey: PRODK.list(search, categoryId, page),
    queryFn: () => fetchProducts({ search, categoryId, page }),
  });
}

/** The first of those that a search finds, to choose from. */
export function useProductChoices(search: string, enabled: boolean) {
  return useListQuery({
    enabled,
    queryKey: PRODK.choices(search),
    queryFn: async () => (await fetchProducts({ search, perPage: 100 })).rows,
    refetchInterval: untilRead,
  });
}

/** Without an id there is nothing to fetch. */
export function useProductOne(id = '') {
  return useQuery({
    queryKey: PRODK.one(id),
    queryFn: () => fetchProduct(id),
    staleTime: 15_000,
    enabled: id !== '',
  });
}

const CHANGED = [PRODK.all, PRODK.branch];

export function useSaveProduct(levels: readonly PriceLevel[]) {
  const save = async (draft: ProductDraft, key: string) => {
    try {
      return await saveProduct(draft, levels, key);
    } catch (error) {
      // One of them may have been deleted elsewhere.
      void queryClient.invalidateQueries({ queryKey: PRODK.levels });
      throw error;
    }
  };
  return useAddition('product', selling(save), CHANGED, (_, { id }) =>
    id === undefined ? 'Product created' : 'Product updated',
  );
}

export function useDeleteProduct() {
  return useDecision(deleteProduct, CHANGED, (mode) =>
    mode === 'hard' ? 'Product deleted' : 'Product archived (it has history)',
  );
}

/** Those with stock stay, each with its reason. */
export function useBulkDeleteProducts() {
  return useDecision(bulkDeleteProducts, CHANGED, tellOfDeletion, 'Delete failed');
}

function tellOfDeletion(result: BulkDeleteResult): null {
  notify(...deletionNotice(result));
  return null;
}

export function useMergeProducts() {
  return useWrite(
    ({ targetId, sourceIds }: { targetId: string; sourceIds: string[] }) => mergeProducts(targetId, sourceIds),
    CHANGED,
    (merged) => `${merged} product${merged === 1 ? '' : 's'} merged`,
  );
}
