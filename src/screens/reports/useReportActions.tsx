import { useRouter, type Href } from 'expo-router';
import { useState, type ReactNode } from 'react';

import { userHasPermission } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { docHref, isLocalBackend } from '@/rules/activeMode';
import { ExpenseDetailSheet } from '@/screens/expenses/ExpenseDetailSheet';
import { PosTransactionDrawer } from '@/screens/pos/history/PosTransactionDrawer';

import { usePaymentOpener } from './dashboard/usePaymentOpener';
import { useSees } from './dashboard/useSees';
import type { ReportActions } from './ReportModel';

/** What a press on a row opens, for who may see that. */
export function useReportActions(): { actions: ReportActions; drawers: ReactNode } {
  const router = useRouter();
  const sees = useSees();
  const readsSales = useTerminalAuth(({ user }) => userHasPermission(user, 'pos.transactions.read'));
  const payments = usePaymentOpener();
  const [saleId, setSaleId] = useState<string | null>(null);
  const [expenseId, setExpenseId] = useState<string | null>(null);
  const goTo = (mayOpen: boolean, href: Href) => (mayOpen ? () => router.push(href) : undefined);
  return {
    actions: {
      openFeed: ({ id, source }) =>
        source === 'order'
          ? goTo(sees('orders'), { pathname: '/online/order/[id]', params: { id } })
          : source === 'pos' && readsSales
            ? () => setSaleId(id)
            : undefined,
      openAr: ({ paymentIds: [id = null], reference }) => payments.openerOf(id, reference),
      openExpense: (id) => (sees('expenses') ? () => setExpenseId(id) : undefined),
      openInvoice: (id) => goTo(sees(isLocalBackend() ? 'orders' : 'invoices'), docHref(id)),
      openCustomer: (id) => goTo(sees('customers'), { pathname: '/online/customer/[id]', params: { id } }),
    },
    drawers: (
      <>
        <PosTransactionDrawer id={saleId} onClose={() => setSaleId(null)} />
        <ExpenseDetailSheet id={expenseId} onClose={() => setExpenseId(null)} />
        {payments.drawer}
      </>
    ),
  };
}
