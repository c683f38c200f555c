import { useQuery } from '@tanstack/react-query';

import { ACCOUNT_CHANGES, SALESK } from '@/client/cache/queryKeys';
import { orRefresh, useWrite, useAddition } from '@/client/cache/useWrite';
import { amountOf } from '@/rules/amountOf';
import { peso } from '@/rules/fmt';

import {
  applyCreditNote,
  fetchApplicableCredits,
  fetchCustomerApplicableCredits,
  fetchCustomerCreditNotes,
  issueCreditNote,
  voidCreditNote,
  type CreditNote,
  type CreditNoteDraft,
} from './creditNotes';
import type { ReasonDraft } from './ReasonDraft';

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

/** For anything that the customer buys today. */
export function useCustomerApplicableCredits(customerId: string, enabled: boolean) {
  return useQuery({
    queryKey: SALESK.customerCredits(customerId),
    queryFn: () => fetchCustomerApplicableCredits(customerId),
    enabled,
    staleTime: 0,
  });
}

export function useIssueCreditNote(customerId: string) {
  return useAddition(
    `credit note of ${customerId}`,
    ({ amount, reason, notes }: CreditNoteDraft, key) =>
      issueCreditNote({ customerId, amount: amountOf(amount) ?? 0, reason, notes }, key),
    ACCOUNT_CHANGES,
    (_, { amount }) => `Credit of ${peso(amountOf(amount))} issued`,
    'Could not issue',
  );
}

export function useApplyCreditNote() {
  return useAddition(
    'applied credit note',
    ({ note, documentId, amount }: { note: CreditNote; documentId: string; amount: number }, key) =>
      orRefresh(applyCreditNote(note.id, documentId, amount, key), ACCOUNT_CHANGES),
    ACCOUNT_CHANGES,
    (_, { note }) => `${note.no ?? 'Credit'} applied`,
    'Could not apply',
  );
}

export function useVoidCreditNote({ id, no }: CreditNote) {
  return useWrite(
    ({ reason }: ReasonDraft) => voidCreditNote(id, reason),
    ACCOUNT_CHANGES,
    `${no ?? 'Credit note'} voided`,
    'Could not void',
  );
}
