import { PRODK } from '@/client/cache/queryKeys';
import { useListQuery } from '@/client/cache/useListQuery';
import { useDecision, useWrite } from '@/client/cache/useWrite';
import { selling } from '@/client/register/useCatalog';
import { counted } from '@/rules/fmt';

import {
  bulkAssignBranchProducts,
  fetchBranchProducts,
  removeBranchProduct,
  updateBranchProduct,
} from './branchProducts';

/** `active` is "1" or "0", or empty for all. */
export function useBranchProducts(search: string, categoryId: string, active: string, page: number) {
  return useListQuery({
    queryKey: PRODK.branchList(search, categoryId, active, page),
    queryFn: () => fetchBranchProducts({ search, categoryId, active, page }),
  });
}

const CHANGED = [PRODK.branch];

export function useUpdateBranchProduct() {
  return useWrite(selling(updateBranchProduct), CHANGED, 'Branch price saved');
}

export function useRemoveBranchProduct() {
  return useDecision(selling(removeBranchProduct), CHANGED, 'Removed from branch catalog');
}

export function useBulkAssign() {
  return useWrite(
    selling(bulkAssignBranchProducts),
    CHANGED,
    (added) => `${counted(added, 'product')} added to branch`,
  );
}
