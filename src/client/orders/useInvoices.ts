import { useQuery } from '@tanstack/react-query';

import { SALESK } from '@/client/cache/queryKeys';
import { useListQuery } from '@/client/cache/useListQuery';

import { fetchInvoice, fetchInvoices, type InvoiceFilters } from './invoices';

export function useInvoiceList(filters: InvoiceFilters) {
  return useListQuery({
    queryKey: SALESK.invoiceList(filters),
    queryFn: () => fetchInvoices(filters),
  });
}

export function useInvoiceOne(id: string, staleTime = 15_000) {
  return useQuery({ queryKey: SALESK.invoice(id), queryFn: () => fetchInvoice(id), enabled: id !== '', staleTime });
}
