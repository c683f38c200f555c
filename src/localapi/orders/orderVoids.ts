import type { AppDbTx } from '@/devicedb/AppDb';
import { inTransaction } from '@/devicedb/inTransaction';
import { saveRow } from '@/devicedb/rows';
import { requirePermission } from '@/localapi/core/guards';
import { trimmed } from '@/localapi/core/params';
import { fail, invalid } from '@/localapi/core/replies';
import type { RouteContext } from '@/localapi/core/Router';
import { UserError } from '@/localapi/core/UserError';
import { postEntryTx } from '@/localapi/customers/arLedger';
import { reversePointsTx } from '@/localapi/customers/loyalty';
import { findOrder, type OrderRow } from '@/localapi/customers/orderAccount';
import { restockForReferenceTx } from '@/localapi/stock/allocation';
import { PERMISSIONS } from '@/rules/permissions';

import { markGoodsChanged } from './drafts';

/** Takes back a sold order without payments or returns. */
export async function voidOrder(context: RouteContext) {
  const user = requirePermission(context, PERMISSIONS.ordersVoid);
  const { body, db, params } = context;
  const reason = trimmed(body.void_reason) ?? invalid('void_reason', 'Give a reason for voiding this order.');
  await inTransaction(db, async (tx) => {
    const [order] = await tx.all<VoidedOrder>(
      `SELECT id, order_no, customer_id, status, total_amount, amount_paid,
        (SELECT max(status) FROM order_returns WHERE order_id = orders.id AND status IN ('completed', 'pending')) AS returns
      FROM orders WHERE id = ?`,
      [params.id ?? ''],
    );
    if (!order) throw new UserError('Order not found.');
    assertVoidable(order);
    await voidOrderTx(tx, order, reason, user.id);
  });
  return { message: 'Order voided.' };
}

/** Only something that never reached the customer's account can disappear. */
export async function deleteOrder(context: RouteContext) {
  requirePermission(context, 'orders.delete');
  const { db, params } = context;
  await inTransaction(db, async (tx) => {
    const { id, status } = await findOrder(tx, params.id);
    if (status !== 'pending' && status !== 'cancelled') fail(422, 'Only draft or cancelled orders can be deleted.');
    const posted = await tx.all(
      "SELECT 1 FROM customer_ar_ledger WHERE reference_type IN ('order', 'order_legacy') AND reference_id = ? LIMIT 1",
      [id],
    );
    if (posted.length > 0) fail(422, 'This order was posted to the customer’s account and can’t be deleted.');
    await markGoodsChanged(tx, id);
    await tx.run('DELETE FROM order_items WHERE order_id = ?', [id]);
    await tx.run('DELETE FROM orders WHERE id = ?', [id]);
  });
  return { message: 'Order deleted.' };
}

type VoidedOrder = Pick<OrderRow, 'id' | 'order_no' | 'customer_id' | 'status' | 'total_amount' | 'amount_paid'> & {
  returns: 'pending' | 'completed' | null;
};

function assertVoidable({ status, amount_paid: paid, returns }: VoidedOrder): void {
  if (status === 'cancelled') throw new UserError('Already void.');
  if (status === 'pending') throw new UserError('This order is still a draft — delete it instead.');
  if (paid > 0) throw new UserError('Void or reverse its payments and credits first.');
  if (returns === 'pending') throw new UserError('Review the pending return on this order first.');
  if (returns === 'completed') throw new UserError('This order has returns and can’t be voided.');
}

async function voidOrderTx(tx: AppDbTx, order: VoidedOrder, reason: string, userId: string): Promise<void> {
  const { id, order_no: docNo, customer_id: customerId, total_amount: total } = order;
  const at = new Date().toISOString();
  const reference = { referenceType: 'order', referenceId: id, note: `Void ${docNo}` } as const;
  await restockForReferenceTx(tx, {
    ...reference,
    returnType: 'sale_return',
    returnReferenceType: 'order_void',
    at,
  });
  await postEntryTx(tx, { ...reference, customerId, entryType: 'reversal', credit: total, transactionDate: at });
  await saveRow(tx, 'orders', id, { status: 'cancelled', voided_at: at, void_reason: reason });
  await reversePointsTx(tx, { source: 'order', referenceId: id, docNo, userId, at });
}
