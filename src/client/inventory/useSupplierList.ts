import { useQuery } from '@tanstack/react-query';

import { RECEIVINGK, SUPPLIERK } from '@/client/cache/queryKeys';
import { useListQuery } from '@/client/cache/useListQuery';
import { useDecision, useAddition } from '@/client/cache/useWrite';

import { deleteSupplier, fetchSupplier, fetchSupplierList, saveSupplier } from './suppliers';

/** A new supplier can be chosen at once. */
const CHANGED = [SUPPLIERK.all, RECEIVINGK.suppliers];

export function useSupplierList(search: string, page: number) {
  return useListQuery({
    queryKey: SUPPLIERK.list(search, page),
    queryFn: () => fetchSupplierList(page, search),
    staleTime: 15_000,
  });
}

/** For its form: as the backend has it now. */
export function useSupplier(id: string) {
  return useQuery({ queryKey: SUPPLIERK.one(id), queryFn: () => fetchSupplier(id), staleTime: 0 });
}

/** The form tells how it went. */
export function useSaveSupplier() {
  return useAddition('supplier', saveSupplier, CHANGED, null);
}

export function useDeleteSupplier() {
  return useDecision(deleteSupplier, CHANGED, 'Supplier deleted', 'Could not delete');
}
