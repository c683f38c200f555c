import type { AppDbTx } from '@/devicedb/AppDb';
import { inTransaction } from '@/devicedb/inTransaction';
import { saveRow } from '@/devicedb/rows';
import { requirePermission, staffCan } from '@/localapi/core/guards';
import { OPEN_SHIFT_SQL } from '@/localapi/core/openShift';
import { fail, invalid } from '@/localapi/core/replies';
import type { RouteContext } from '@/localapi/core/Router';
import type { SessionUser } from '@/localapi/core/SessionUser';
import { dueDateFor } from '@/localapi/customers/arLedger';
import { termsOf } from '@/localapi/customers/customerRecord';
import { findCustomer } from '@/localapi/customers/customers';
import { findOrder, type OrderRow } from '@/localapi/customers/orderAccount';
import { pickGoods, type GoodsLine } from '@/localapi/stock/allocation';
import { PERMISSIONS } from '@/rules/permissions';

import { checkCredit, CreditLimitError } from './creditCheck';
import { markGoodsChanged } from './drafts';
import { assertActive } from './newOrder';
import { orderDetail } from './orderRecords';
import { postOrderTx } from './postOrder';

export async function changeStatus(context: RouteContext) {
  const user = requirePermission(context, 'orders.update');
  const { body, db, params } = context;
  return inTransaction(db, async (tx) => {
    const order = await findOrder(tx, params.id);
    await changeStatusTx(tx, order, body.status, user);
    return orderDetail(tx, order.id);
  });
}

async function changeStatusTx(tx: AppDbTx, order: OrderRow, status: unknown, user: SessionUser): Promise<void> {
  switch (status) {
    case 'confirmed':
      return confirmTx(tx, order, user);
    case 'cancelled':
      return dropDraftTx(tx, order);
    case 'processing':
    case 'shipped':
    case 'delivered':
      return moveOnTx(tx, order, status);
    default:
      return invalid('status', 'Unsupported status.');
  }
}

/** Sells what the draft has reserved, at the current time. */
async function confirmTx(tx: AppDbTx, order: OrderRow, user: SessionUser): Promise<void> {
  const { id, order_no: orderNo, customer_id: customerId, total_amount: total } = order;
  if (order.status !== 'pending') fail(422, 'Only a draft order can be confirmed.');
  const customer = await findCustomer(tx, customerId);
  assertActive(customer);
  const { isHeld, limit, overBy } = await checkCredit(tx, id);
  if (isHeld) fail(422, 'This customer is on credit hold.');
  if (overBy > 0 && !staffCan(user, PERMISSIONS.creditOverride)) throw new CreditLimitError(limit, limit + overBy);
  const at = new Date().toISOString();
  const goods = await tx.all<GoodsLine>(
    `SELECT product_id AS productId, quantity * pack_size AS baseQty, batch_id AS lotId
    FROM order_items JOIN products ON products.id = product_id
    WHERE order_id = ? AND is_trackable = 1 ORDER BY order_items.rowid`,
    [id],
  );
  const picks = await pickGoods(tx, goods, { at, draftId: id });
  const terms = termsOf(order.terms ?? customer.payment_terms);
  await tx.run(
    `UPDATE orders
    SET status = 'confirmed', terms = ?, due_date = ?, credit_override_by = ?, shift_id = ${OPEN_SHIFT_SQL}
    WHERE id = ?`,
    [terms, dueDateFor(terms, at), overBy > 0 ? user.id : null, id],
  );
  const userId = overBy > 0 ? user.id : order.created_by;
  await postOrderTx(tx, { id, orderNo, customerId, terms, total, picks, userId, at });
}

async function dropDraftTx(tx: AppDbTx, { id, status }: OrderRow): Promise<void> {
  if (status === 'cancelled') fail(422, 'Already cancelled.');
  if (status !== 'pending') fail(422, 'This order is already confirmed — void it instead.');
  await saveRow(tx, 'orders', id, { status: 'cancelled' });
  await markGoodsChanged(tx, id);
}

async function moveOnTx(tx: AppDbTx, { id, status }: OrderRow, next: 'processing' | 'shipped' | 'delivered') {
  if (!['confirmed', 'processing', 'shipped'].includes(status)) fail(422, 'Confirm the order first.');
  const isDelivered = next === 'delivered';
  await saveRow(tx, 'orders', id, { status: next, ...(isDelivered && { delivered_at: new Date().toISOString() }) });
}
