import { useRouter } from 'expo-router';
import { useState } from 'react';

import { invoiceGates } from '@/client/orders/invoiceRules';
import type { InvoiceDetail } from '@/client/orders/invoices';
import type { ReturnDraft } from '@/client/orders/returns';
import { askForReason, useOrderActions, useOrderReturns, type OrderReason } from '@/client/orders/useOrders';
import { useOffline } from '@/client/http/useOffline';
import { userHasPermission } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import type { DocumentAction } from '@/kit/detail/DocumentActions';
import { newReturn } from '@/screens/returns/returnDraft';
import { useReturnReview } from '@/screens/returns/useReturnReview';

/** The actions of an invoice, and the sheets that they open. */
export function useInvoiceWork(invoice: InvoiceDetail) {
  const { id, invoiceNo, orderId, orderNo, status } = invoice;
  const no = invoiceNo ?? 'Invoice';
  const router = useRouter();
  const user = useTerminalAuth((session) => session.user);
  const offline = useOffline();
  const returns = useOrderReturns(orderId ?? '');
  const entries = returns.data?.rows ?? [];
  const actions = useOrderActions({ id: orderId ?? '', no, invoice: { id } });
  const [open, setOpen] = useState<'collect' | 'print' | null>(null);
  const [returning, setReturning] = useState<ReturnDraft | null>(null);
  const [asking, setAsking] = useState<OrderReason | null>(null);
  const review = useReturnReview(actions, setAsking);
  const gates = invoiceGates(
    invoice,
    (permission) => userHasPermission(user, permission),
    entries.some(({ approval }) => approval === 'approved'),
  );

  const viewOrder = () => router.push({ pathname: '/online/order/[id]', params: { id: orderId ?? '' } });
  const startReturn = () =>
    setReturning(newReturn({ kind: 'order', id: orderId ?? '', label: orderNo ?? no, invoiceStatus: status }));
  const more: DocumentAction[] = [
    gates.canViewOrder && { id: 'order', label: 'View order', danger: false, reads: true, onPress: viewOrder },
    gates.canReturn && { id: 'return', label: 'Process return', danger: false, onPress: startReturn },
    gates.canVoid && { id: 'void', label: 'Request void', danger: true, onPress: () => setAsking(askForReason(no)) },
  ].filter((action) => action !== false);

  return {
    no,
    gates,
    actions,
    offline,
    busy: offline || Object.values(actions).some(({ isPending }) => isPending),
    returns: { entries, query: returns },
    more,
    viewOrder,
    review,
    sheets: { open, setOpen, returning, setReturning, asking, setAsking },
  };
}

export type InvoiceWork = ReturnType<typeof useInvoiceWork>;
