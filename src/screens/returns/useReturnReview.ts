import type { ReturnEntry } from '@/client/orders/returnHistory';
import { askForReason, type OrderReason, type useOrderActions } from '@/client/orders/useOrders';
import { useConfirm } from '@/kit/sheets/useConfirm';

/** Approves a return after a confirmation, and asks for a reason before one is rejected. */
export function useReturnReview(
  { approveReturn }: Pick<ReturnType<typeof useOrderActions>, 'approveReturn'>,
  onReject: (asked: OrderReason) => void,
) {
  const { confirm, confirmSheet } = useConfirm();
  return {
    onApprove: (entry: ReturnEntry) =>
      confirm({
        title: 'Approve return',
        subtitle: entry.no,
        message: 'Stock is restored and the credit action is applied.',
        confirmLabel: 'Approve',
        tone: 'primary',
        onConfirm: () => approveReturn.mutate(entry),
      }),
    onReject: ({ id, no }: ReturnEntry) => onReject(askForReason(no, id)),
    confirmSheet,
  };
}
