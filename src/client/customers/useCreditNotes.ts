import { useQuery } from '@tanstack/react-query';

import { ACCOUNT_CHANGES, SALESK } from '@/client/cache/queryKeys';
import { useWrite, useWriteOnce } from '@/client/cache/useWrite';
import { peso } from '@/rules/fmt';

import {
  applyCreditNote,
  fetchApplicableCredits,
  fetchCustomerCreditNotes,
  issueCreditNote,
  voidCreditNote,
  type CreditNote,
} from './creditNotes';

export function useCustomerCreditNotes(customerId: string) {
  return useQuery({
    queryKey: SALESK.creditNotes(customerId),
    queryFn: () => fetchCustomerCreditNotes(customerId),
    staleTime: 15_000,
  });
}

/** Of the customer whose document it is. */
export function useApplicableCredits(documentId: string | null) {
  return useQuery({
    queryKey: SALESK.applicableCredits(documentId ?? 'none'),
    queryFn: () => fetchApplicableCredits(documentId ?? ''),
    enabled: documentId !== null,
    staleTime: 0,
  });
}

export function useIssueCreditNote() {
  return useWriteOnce(
    issueCreditNote,
    ACCOUNT_CHANGES,
    (_, { amount }) => `Credit of ${peso(amount)} issued`,
    'Could not issue',
  );
}

export function useApplyCreditNote() {
  return useWriteOnce(
    ({ note, documentId, amount }: { note: CreditNote; documentId: string; amount: number }, key) =>
      applyCreditNote(note.id, documentId, amount, key),
    ACCOUNT_CHANGES,
    (_, { note }) => `${note.no ?? 'Credit'} applied`,
    'Could not apply',
  );
}

export function useVoidCreditNote() {
  return useWrite(
    ({ note, reason }: { note: CreditNote; reason: string }) => voidCreditNote(note.id, reason),
    ACCOUNT_CHANGES,
    (_, { note }) => `${note.no ?? 'Credit note'} voided`,
    'Could not void',
  );
}
