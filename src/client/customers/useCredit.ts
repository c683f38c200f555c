import { useQuery } from '@tanstack/react-query';

import { ACCOUNT_CHANGES, CUSTOMERK, SALESK } from '@/client/cache/queryKeys';
import { useWrite, useAddition } from '@/client/cache/useWrite';
import { amountOf } from '@/rules/amountOf';

import {
  adjustCredit,
  fetchArStatement,
  fetchCredit,
  fetchCreditLogs,
  fetchInvoiceStatement,
  reverseLedgerEntry,
  setCreditHold,
} from './credit';
import { saveCreditSettings, type CreditSettingsDraft } from './creditSettings';
import type { ReasonDraft } from './ReasonDraft';

export function useCustomerCredit(customerId: string, { enabled = true, staleTime = 15_000 } = {}) {
  return useQuery({
    queryKey: SALESK.credit(customerId),
    queryFn: () => fetchCredit(customerId),
    enabled,
    staleTime,
  });
}

export function useInvoiceStatement(customerId: string) {
  return useQuery({
    queryKey: CUSTOMERK.sales(customerId),
    queryFn: () => fetchInvoiceStatement(customerId),
    staleTime: 15_000,
  });
}

/** Business days, either of which may be empty. */
export function useArStatement(customerId: string, from: string, to: string) {
  return useQuery({
    queryKey: CUSTOMERK.ledger(customerId, from, to),
    queryFn: () => fetchArStatement(customerId, from, to),
    staleTime: 15_000,
  });
}

export function useCreditLogs(customerId: string) {
  return useQuery({
    queryKey: CUSTOMERK.logs(customerId),
    queryFn: () => fetchCreditLogs(customerId),
    staleTime: 15_000,
  });
}

export function useSaveCreditSettings(customerId: string) {
  return useWrite(
    (draft: CreditSettingsDraft) => saveCreditSettings(customerId, draft),
    ACCOUNT_CHANGES,
    'Credit settings saved',
    'Could not save',
  );
}

export function useToggleHold(customerId: string, hold: boolean) {
  return useWrite(
    ({ reason }: ReasonDraft) => setCreditHold(customerId, hold, reason),
    ACCOUNT_CHANGES,
    hold ? 'Customer placed on credit hold' : 'Credit hold lifted',
    hold ? 'Could not place hold' : 'Could not lift hold',
  );
}

export function useAdjustCredit(customerId: string) {
  return useAddition(
    `adjustment of ${customerId}`,
    ({ amount, reason }: ReasonDraft, key) => adjustCredit(customerId, amountOf(amount) ?? 0, reason, key),
    ACCOUNT_CHANGES,
    'Adjustment posted',
    'Could not post adjustment',
  );
}

export function useReverseEntry(customerId: string, entryId: string) {
  return useWrite(
    ({ reason }: ReasonDraft) => reverseLedgerEntry(customerId, entryId, reason),
    ACCOUNT_CHANGES,
    'Entry reversed',
    'Could not reverse entry',
  );
}
