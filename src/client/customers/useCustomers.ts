import { useQuery } from '@tanstack/react-query';

import { CUSTOMERK, ORDERK, SALESK } from '@/client/cache/queryKeys';
import { useListQuery } from '@/client/cache/useListQuery';
import { quietly, useDecision, useAddition } from '@/client/cache/useWrite';
import { fetchCustomerDistribution } from '@/client/inventory/distribution';

import { fetchCustomerDraft, saveCustomer } from './customerDraft';
import { deleteCustomer, fetchCustomer, fetchCustomerDetail, fetchCustomers } from './customers';

export function useCustomerList(search: string, page: number) {
  return useListQuery({
    queryKey: SALESK.customerList(search, page),
    queryFn: () => fetchCustomers(page, search),
  });
}

/** What an order needs to know about its customer, read again whenever one is about to buy. */
export function useCustomer(id: string) {
  return useQuery({
    queryKey: SALESK.one(id),
    queryFn: () => fetchCustomer(id),
    enabled: id !== '',
    staleTime: 0,
    retry: false,
  });
}

/** Somebody who was just chosen, once they are read: the list may be old, and so may what an earlier sale has read. */
export function useChosenCustomer(id: string) {
  const { data, isSuccess, isFetchedAfterMount, refetch } = useCustomer(id);
  return { chosen: isFetchedAfterMount ? data : undefined, isRead: isSuccess && isFetchedAfterMount, refetch };
}

export function useCustomerDetail(id: string) {
  return useQuery({ queryKey: CUSTOMERK.one(id), queryFn: () => fetchCustomerDetail(id), staleTime: 15_000 });
}

export function useCustomerDistribution(id: string, page: number) {
  return useListQuery({
    queryKey: CUSTOMERK.distribution(id, page),
    queryFn: () => fetchCustomerDistribution(id, page),
    staleTime: 15_000,
  });
}

/** For their form: as the backend has them now. */
export function useCustomerDraft(id: string, enabled: boolean) {
  return useQuery({
    queryKey: CUSTOMERK.form(id),
    queryFn: () => fetchCustomerDraft(id),
    enabled,
    staleTime: 0,
    gcTime: 0,
  });
}

/** The form tells how it went. */
export function useSaveCustomer() {
  return useAddition('customer', saveCustomer, [SALESK.customers, ORDERK.all], null);
}

export function useDeleteCustomer() {
  return useDecision(deleteCustomer, [SALESK.customers], quietly, 'Could not delete customer');
}
