import { useQuery } from '@tanstack/react-query';

import { ACCOUNT_CHANGES, PAYMENTK, SALESK } from '@/client/cache/queryKeys';
import { useListQuery } from '@/client/cache/useListQuery';
import { orRefresh, quietly, useWrite, useAddition } from '@/client/cache/useWrite';

import {
  fetchCollectionForPayment,
  fetchCollectionPage,
  fetchCollections,
  fetchPayableInvoices,
  recordPayment,
  voidPayment,
  type AccountPayment,
  type CollectionFilters,
  type DocumentPayment,
} from './payments';

export function usePaymentCollections(filters: CollectionFilters) {
  return useListQuery({
    queryKey: PAYMENTK.list(filters),
    queryFn: () => fetchCollectionPage(filters),
    staleTime: 15_000,
  });
}

/** What one customer has paid. */
export function useCollections(customerId: string, page: number) {
  return useListQuery({
    queryKey: PAYMENTK.ofCustomer(customerId, page),
    queryFn: () => fetchCollections(customerId, page),
    staleTime: 15_000,
  });
}

/** Read again each time it is opened. */
export function useCollectionDetail(paymentId: string | null) {
  return useQuery({
    queryKey: PAYMENTK.one(paymentId ?? 'none'),
    queryFn: () => fetchCollectionForPayment(paymentId ?? ''),
    enabled: paymentId !== null,
    staleTime: 0,
  });
}

/** What a customer still owes, read again each time it is needed. */
export function usePayableInvoices(customerId: string, enabled = true) {
  return useQuery({
    queryKey: SALESK.payable(customerId),
    queryFn: () => fetchPayableInvoices(customerId),
    enabled,
    staleTime: 0,
  });
}

/** By which `sendTry` finds a payment without an answer. */
export function paymentOfCustomer(customerId: string): string {
  return `payment of ${customerId}`;
}

/**
 * Records the payment that `read` creates from the form's values. The form reports a success itself. Sent again, it stays
 * the same payment, whatever is still owed by then.
 */
export function useRecordPayment<Draft extends object>(
  customerId: string,
  read: (draft: Draft) => AccountPayment | DocumentPayment,
) {
  return useAddition(
    paymentOfCustomer(customerId),
    (_draft: Draft, key, isRetry, _at, payment) => orRefresh(recordPayment(payment, key, isRetry), ACCOUNT_CHANGES),
    ACCOUNT_CHANGES,
    quietly,
    'Could not record payment',
    read,
  );
}

export function useVoidPayment(id: string, name: string) {
  return useWrite(
    ({ reason }: { reason: string }) => voidPayment(id, reason),
    ACCOUNT_CHANGES,
    `${name} voided`,
    'Could not void the payment',
  );
}
