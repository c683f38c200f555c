import { useQuery } from '@tanstack/react-query';

import { ACCOUNT_CHANGES, CUSTOMERK, SALESK } from '@/client/cache/queryKeys';
import { useWrite } from '@/client/cache/useWrite';

import {
  adjustCredit,
  fetchArStatement,
  fetchCredit,
  fetchCreditLogs,
  fetchInvoiceStatement,
  reverseLedgerEntry,
  saveCreditSettings,
  setCreditHold,
  type CreditSettings,
} from './credit';

export function useCustomerCredit(customerId: string) {
  return useQuery({
    queryKey: SALESK.credit(customerId),
    queryFn: () => fetchCredit(customerId),
    staleTime: 15_000,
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
    (settings: CreditSettings) => saveCreditSettings(customerId, settings),
    ACCOUNT_CHANGES,
    'Credit settings saved',
    'Could not save',
  );
}

export function useToggleHold(customerId: string) {
  return useWrite(
    ({ hold, reason }: { hold: boolean; reason: string }) => setCreditHold(customerId, hold, reason),
    ACCOUNT_CHANGES,
    (_, { hold }) => (hold ? 'Customer placed on credit hold' : 'Credit hold lifted'),
    'Could not change the hold',
  );
}

export function useAdjustCredit(customerId: string) {
  return useWrite(
    ({ amount, description }: { amount: number; description: string }) => adjustCredit(customerId, amount, description),
    ACCOUNT_CHANGES,
    'Adjustment posted',
    'Could not post adjustment',
  );
}

export function useReverseEntry(customerId: string) {
  return useWrite(
    ({ entryId, reason }: { entryId: string; reason: string }) => reverseLedgerEntry(customerId, entryId, reason),
    ACCOUNT_CHANGES,
    'Entry reversed',
    'Could not reverse entry',
  );
}
