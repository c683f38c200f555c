import { useQuery } from '@tanstack/react-query';

import { DASHBOARDK, PRODK, RECEIVINGK, STOCKK } from '@/client/cache/queryKeys';
import { useListQuery } from '@/client/cache/useListQuery';
import { useDecision } from '@/client/cache/useWrite';
import { selling } from '@/client/register/useCatalog';

import {
  confirmReceipt,
  deleteReceipt,
  fetchReceipt,
  fetchReceipts,
  fetchSuppliers,
  fetchWarehouses,
  type ReceiptDetail,
} from './goodsReceipts';
import { changedTitle, findUnchanged } from './receiptChanges';

/** What a saved, received or deleted delivery changes. */
export const RECEIPT_CHANGES = [RECEIVINGK.all, STOCKK.all, PRODK.all, DASHBOARDK.all];

export function useWarehouses(enabled = true, staleTime = 600_000) {
  return useQuery({ queryKey: RECEIVINGK.warehouses, queryFn: fetchWarehouses, enabled, staleTime });
}

/** Suppliers to choose from, the first hundred of those found. */
export function useSuppliers(search = '') {
  return useListQuery({
    queryKey: search === '' ? RECEIVINGK.suppliers : [...RECEIVINGK.suppliers, search],
    queryFn: () => fetchSuppliers(search),
    staleTime: 300_000,
  });
}

export function useReceipts(filters: { status: string; search: string; supplierId: string; page: number }) {
  const { status, search, supplierId, page } = filters;
  return useListQuery({
    queryKey: RECEIVINGK.list(status, search, supplierId, page),
    queryFn: () =>
      fetchReceipts({
        status: status || undefined,
        search: search || undefined,
        supplier_id: supplierId || undefined,
        page,
      }),
    staleTime: 15_000,
  });
}

export function useReceipt(id: string, staleTime?: number) {
  return useQuery({
    queryKey: RECEIVINGK.one(id),
    queryFn: () => fetchReceipt(id),
    enabled: id !== '',
    staleTime,
  });
}

/** Takes the receipt as the person has seen it. */
export function useConfirmReceipt() {
  return useDecision(
    selling(async (seen: ReceiptDetail) => {
      await findUnchanged(seen.id, seen);
      await confirmReceipt(seen.id);
    }),
    RECEIPT_CHANGES,
    (_, { receiptNo }) => [`${receiptNo ?? 'Receipt'} received`, 'On-hand quantities updated.'],
    (error) => changedTitle(error) ?? 'Could not confirm',
  );
}

/** Takes the receipt as the person has seen it. */
export function useDeleteReceipt() {
  return useDecision(
    async (seen: ReceiptDetail) => {
      await findUnchanged(seen.id, seen);
      await deleteReceipt(seen.id);
    },
    RECEIPT_CHANGES,
    'Draft deleted',
    (error) => changedTitle(error) ?? 'Could not delete',
  );
}
