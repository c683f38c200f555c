import { useRouter, type Href } from 'expo-router';
import { useState, type ReactNode } from 'react';

import { docHref } from '@/rules/activeMode';
import { ExpenseDetailSheet } from '@/screens/expenses/ExpenseDetailSheet';
import { PosTransactionDrawer } from '@/screens/pos/history/PosTransactionDrawer';
import { useSees } from '@/shell/menu/useSees';

import { usePaymentOpener } from './dashboard/usePaymentOpener';
import type { ReportActions } from './ReportModel';

/** What a press on a row opens, for who may see that. */
export function useReportActions(): { actions: ReportActions; drawers: ReactNode } {
  const router = useRouter();
  const sees = useSees();
  const payments = usePaymentOpener();
  const [saleId, setSaleId] = useState<string | null>(null);
  const [expenseId, setExpenseId] = useState<string | null>(null);
  const goTo = (mayOpen: boolean, href: Href) => (mayOpen ? () => router.push(href) : undefined);
  return {
    actions: {
      openFeed: ({ id, source }) =>
        source === 'order'
          ? goTo(sees('orders'), { pathname: '/online/order/[id]', params: { id } })
          : source === 'pos' && sees('sale')
            ? () => setSaleId(id)
            : undefined,
      openAr: ({ paymentIds: [id = null], reference }) => payments.openerOf(id, reference),
      openExpense: (id) => (sees('expense') ? () => setExpenseId(id) : undefined),
      openInvoice: (id) => goTo(sees('document'), docHref(id)),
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
