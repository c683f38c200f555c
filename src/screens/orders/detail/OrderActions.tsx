import type { OrderDetail } from '@/client/orders/orders';
import { DocumentActions } from '@/kit/detail/DocumentActions';
import { useShellLayout } from '@/kit/shellLayout';
import { notify } from '@/platform/notices';
import { isLocalBackend } from '@/rules/activeMode';

import type { OrderWork } from './useOrderWork';

interface OrderActionsProps {
  order: OrderDetail;
  work: OrderWork;
}

/** What comes next for the order, and what else can be done. */
export function OrderActions({ order: { no, status }, work }: OrderActionsProps) {
  const { tablet } = useShellLayout();
  const { gates, busy, more, actions, sheets } = work;
  if (!tablet && !gates.primary && !gates.canPrint && more.length === 0) return null;
  // Of a draft the button tells what is missing; a void order has nothing to print.
  const prints = gates.canPrint || status === 'pending' || gates.primary === 'invoice';
  const print = () => {
    if (gates.canPrint) sheets.setOpen('print');
    else notify('info', isLocalBackend() ? 'Confirm the order to print' : 'Generate an invoice to print');
  };
  return (
    <DocumentActions
      no={no}
      busy={busy}
      blocked={gates.primaryBlocked}
      primary={
        gates.primary && {
          label: gates.primaryLabel,
          loading: actions.confirm.isPending || actions.invoice.isPending,
          disabled: busy || gates.primaryBlocked !== null,
          onPress: work.primary,
        }
      }
      print={prints ? { disabled: busy, onPress: print } : null}
      more={more}
    />
  );
}
