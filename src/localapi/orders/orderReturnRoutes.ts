import type { AppDbTx } from '@/devicedb/AppDb';
import { inTransaction } from '@/devicedb/inTransaction';
import { saveRow } from '@/devicedb/rows';
import { requirePermission, staffCan } from '@/localapi/core/guards';
import { trimmed } from '@/localapi/core/params';
import { fail, invalid, notFound, ok } from '@/localapi/core/replies';
import { idFrom, requestId } from '@/localapi/core/requestId';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { personRaw } from '@/localapi/customers/customerRecord';
import { POSTED_SQL } from '@/localapi/customers/orderAccount';
import { requireApprover } from '@/localapi/people/approvers';
import { pesos } from '@/rules/money';
import type { OrderReturn, ReturnHistory, ReturnOutcome } from '@/rules/records/ReturnRecord';

import { findSoldOrder, LINES_TO_ASK_FOR, requestReturnTx, takeBackTx, type OrderReturnRow } from './orderReturns';
import { returnableLine, type SoldLine } from './returnedLines';
import {
  checkQuantity,
  readCreditAction,
  readReason,
  readReturnedItems,
  shownCreditAction,
  shownReason,
  type ReturnedItem,
} from './returnRequest';

interface StoredReturn extends OrderReturnRow {
  reason: string;
  credit_action: string;
  note: string | null;
  processed_by: string | null;
  created_at: string;
  requested_at: string | null;
  rejection_reason: string | null;
}

interface ShownReturn extends StoredReturn {
  reviewer_name: string | null;
  /** A JSON list in the form of the reply. */
  items: string;
}

export function registerOrderReturns(router: Router): void {
  router.get('/orders/:id/returnable-items', listReturnable);
  router.get('/orders/:id/returns', listReturns);
  router.post('/orders/:id/returns', returnGoods);
  router.patch('/orders/:id/returns/:returnId/approve', approveReturn);
  router.patch('/orders/:id/returns/:returnId/reject', rejectReturn);
}

async function listReturnable(context: RouteContext) {
  requirePermission(context, 'orders.read');
  const { db, params } = context;
  const id = params.id ?? '';
  const sold = await db.all(`SELECT 1 FROM orders WHERE id = ? AND ${POSTED_SQL}`, [id]);
  const lines = sold.length > 0 ? await db.all<SoldLine>(LINES_TO_ASK_FOR, [id]) : [];
  return { data: lines.map((line) => returnableLine(line)) };
}

async function listReturns(context: RouteContext): Promise<ReturnHistory<OrderReturn>> {
  requirePermission(context, 'orders.read');
  const { db, params } = context;
  const returns = await db.all<ShownReturn>(
    `SELECT returns.*, users.name AS reviewer_name,
      (SELECT json_group_array(json_object(
          'product_name', product_name, 'quantity_returned', qty, 'return_value', refund_amount / 100.0
        ))
        FROM (
          SELECT product_name, qty, refund_amount
          FROM order_return_items back JOIN order_items ON order_items.id = order_item_id
          WHERE return_id = returns.id ORDER BY back.rowid
        )) AS items
    FROM order_returns returns LEFT JOIN users ON users.id = approved_by
    WHERE order_id = ?
    ORDER BY returns.created_at DESC, returns.rowid DESC`,
    [params.id ?? ''],
  );
  const completed = returns.filter(({ status }) => status === 'completed');
  const total = completed.reduce((sum, { amount }) => sum + amount, 0);
  return {
    data: returns.map((row) => orderReturn(row)),
    summary: { return_count: completed.length, total_returned_value: pesos(total) },
  };
}

/**
 * Takes goods back at once if the user may approve that, and otherwise sends a request to a manager. A repeated request
 * is answered with its return.
 */
async function returnGoods(context: RouteContext) {
  const user = requirePermission(context, 'orders.return');
  const { body, db, params } = context;
  const id = await requestId(context);
  const approvedId = await approvedIdOf(id);
  const made = await inTransaction(db, async (tx) => {
    const earlier = (await getReturn(tx, id)) ?? (await getReturn(tx, approvedId));
    if (earlier) return earlier;
    const order = await findSoldOrder(tx, params.id);
    const reason = readReason(body);
    const creditAction = readCreditAction(body);
    const items = readReturnedItems(body, 'order_item_id').map(checkQuantity);
    const goods = { id, items, reason, creditAction, note: trimmed(body.notes), requestedBy: user.id };
    return staffCan(user, 'orders.return.approve')
      ? takeBackTx(tx, order, { ...goods, approvedBy: user.id, requestedAt: null })
      : requestReturnTx(tx, order, goods);
  });
  return ok({ data: outcome(made) }, 201);
}

/** Carries out the return in the current state of things. A new return replaces the request. */
async function approveReturn(context: RouteContext) {
  const reviewer = await requireApprover(context, 'orders.return.approve');
  const { db, params } = context;
  const approvedId = await approvedIdOf(params.returnId);
  const made = await inTransaction(db, async (tx) => {
    const request = await findRequest(tx, params);
    const items = await tx.all<ReturnedItem>(
      `SELECT order_item_id AS lineId, qty AS quantity, item_condition AS condition, restock
      FROM order_return_items WHERE return_id = ? ORDER BY rowid`,
      [request.id],
    );
    const order = await findSoldOrder(tx, params.id);
    const completed = await takeBackTx(tx, order, {
      id: approvedId,
      items,
      reason: request.reason,
      creditAction: request.credit_action,
      note: request.note,
      requestedBy: request.processed_by ?? reviewer.id,
      requestedAt: request.requested_at,
      approvedBy: reviewer.id,
    });
    await tx.run('DELETE FROM order_return_items WHERE return_id = ?', [request.id]);
    await tx.run('DELETE FROM order_returns WHERE id = ?', [request.id]);
    return completed;
  });
  return { message: 'Return approved.', data: { id: made.id, return_no: made.return_no } };
}

async function rejectReturn(context: RouteContext) {
  const reviewer = await requireApprover(context, 'orders.return.approve');
  const { body, db, params } = context;
  await inTransaction(db, async (tx) => {
    const { id } = await findRequest(tx, params);
    const reason = trimmed(body.rejection_reason);
    if (reason === null) invalid('rejection_reason', 'Give a reason for rejecting this return.');
    await saveRow(tx, 'order_returns', id, { status: 'rejected', rejection_reason: reason, approved_by: reviewer.id });
  });
  return { message: 'Return rejected.' };
}

/** With this, a request that is repeated after its approval finds the result. */
function approvedIdOf(requested = ''): Promise<string> {
  return idFrom('approved return', requested);
}

async function findRequest(tx: AppDbTx, { id = '', returnId = '' }: RouteContext['params']) {
  const [request] = await tx.all<StoredReturn>('SELECT * FROM order_returns WHERE id = ? AND order_id = ?', [
    returnId,
    id,
  ]);
  if (!request) notFound('Return');
  if (request.status !== 'pending') fail(422, 'This return was already reviewed.');
  return request;
}

async function getReturn(tx: AppDbTx, id: string): Promise<OrderReturnRow | null> {
  const [made] = await tx.all<OrderReturnRow>('SELECT id, return_no, status, amount FROM order_returns WHERE id = ?', [
    id,
  ]);
  return made ?? null;
}

function orderReturn(row: ShownReturn): OrderReturn {
  return {
    ...outcome(row),
    reason: shownReason(row.reason),
    credit_action: shownCreditAction(row.credit_action),
    requested_at: row.requested_at ?? row.created_at,
    created_at: row.created_at,
    items: JSON.parse(row.items),
    approved_by: personRaw(row.reviewer_name),
    rejection_reason: row.rejection_reason,
  };
}

function outcome({ id, return_no, status, amount }: OrderReturnRow): ReturnOutcome {
  return {
    id,
    return_no,
    approval_status: status === 'completed' ? 'approved' : status,
    total_return_value: pesos(amount),
  };
}
