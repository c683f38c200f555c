import { activeInvoice, type OrderDetail, type OrderInvoice } from '@/client/orders/orders';
import type { ReturnEntry } from '@/client/orders/returnHistory';
import { useApplicableCredits } from '@/client/customers/useCreditNotes';
import { userHasPermission } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { Note } from '@/kit/display/Note';
import { isLocalBackend } from '@/rules/activeMode';
import { fmt, peso } from '@/rules/fmt';

import { creditBanner } from './orderRules';
import type { OrderWork } from './useOrderWork';

interface OrderBannersProps {
  order: OrderDetail;
  returns: readonly ReturnEntry[];
  work: OrderWork;
  onReview: () => void;
}

/** What somebody should know before anything else is done with the order. */
export function OrderBanners({ order, returns, work, onReview }: OrderBannersProps) {
  const mayCollect = useTerminalAuth(({ user }) => userHasPermission(user, 'payments.create'));
  const owes = isLocalBackend() && order.due > 0 && order.status !== 'cancelled';
  const { data: notes = [] } = useApplicableCredits(owes ? order.id : null);
  const blocked = creditBanner(work.credit);
  const waiting = returns.filter(({ approval }) => approval === 'pending');
  const [first] = waiting;
  const name = order.customer?.name ?? 'This customer';
  const credit = peso(notes.reduce((sum, { remaining }) => sum + remaining, 0));
  // A draft owes nothing yet.
  const owed = activeInvoice(order) !== null;
  const numbers = notes.flatMap(({ no }) => no ?? []).join(', ');
  return (
    <>
      {blocked !== null && <Note text={blocked} />}
      {owes && notes.length > 0 && (
        <Note
          text={`${name} has ${credit} in credit notes (${numbers}). It is already off their balance; apply it here ${owed ? 'to settle this order' : 'once the order is confirmed'}.`}
          action={
            mayCollect && owed ? { label: 'Apply credit', onPress: () => work.sheets.setOpen('collect') } : undefined
          }
        />
      )}
      {first && (
        <Note
          text={`${waiting.length === 1 ? `${first.no} is` : `${waiting.length} returns are`} waiting for approval. Stock is restored once someone with return rights approves it.`}
          action={{ label: 'Review return', onPress: onReview }}
        />
      )}
      {order.invoice?.voidStatus === 'pending' && <Note text={voidText(order.invoice)} />}
    </>
  );
}

function voidText({ voidReason, voidRequestedAt }: OrderInvoice): string {
  const asked = voidRequestedAt && ` · Requested ${fmt.dateTime(voidRequestedAt)}`;
  return `Void pending approval${voidReason ? ` — ${voidReason}` : ''}${asked ?? ''}`;
}
