import type { AppDb } from '@/devicedb/AppDb';
import { insertRow, saveRow } from '@/devicedb/rows';
import { requirePermission } from '@/localapi/core/guards';
import { trimmed } from '@/localapi/core/params';
import { fail, invalid } from '@/localapi/core/replies';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { findOrder } from '@/localapi/customers/orderAccount';
import { requireApprover } from '@/localapi/people/approvers';
import { pesos } from '@/rules/money';
import { newId } from '@/rules/newId';
import { isOwner, PERMISSIONS } from '@/rules/permissions';

import { answerAsDevice } from './answerAsDevice';
import { invoiceNoOf, orderIdOf } from './invoices';

interface VoidRequest {
  id: string;
  order_id: string;
  order_no: string;
  total_amount: number;
  reason: string;
  requested_by: string;
  requester: string;
  requested_at: string;
}

/** An invoice becomes void once somebody other than the requester agrees, and its order with it. */
export function registerVoidRequests(router: Router, device: Router): void {
  router.post('/invoices/:id/void-request', requestVoid);
  router.patch('/invoices/void-requests/:id/approve', async (context) => {
    const request = await findRequest(context);
    const approver = await requireApprover(context, PERMISSIONS.ordersVoid);
    if (request.requested_by === approver.id && !isOwner(approver.permissions)) {
      fail(403, 'You cannot approve your own void request.', undefined, 'SELF_APPROVAL_NOT_ALLOWED');
    }
    const order = { path: `/orders/${request.order_id}/void`, body: { void_reason: request.reason } };
    await answerAsDevice(device, { ...context, user: approver, method: 'post' }, order);
    await saveRow(context.db, 'server_void_requests', request.id, { status: 'approved' });
    return { message: 'Invoice voided.' };
  });
  router.patch('/invoices/void-requests/:id/reject', async (context) => {
    const request = await findRequest(context);
    await requireApprover(context, PERMISSIONS.ordersVoid);
    await saveRow(context.db, 'server_void_requests', request.id, { status: 'rejected' });
    return { message: 'Void request rejected.' };
  });
}

async function requestVoid(context: RouteContext) {
  const user = requirePermission(context, PERMISSIONS.ordersVoid);
  const { body, db, params } = context;
  const reason = trimmed(body.void_reason) ?? invalid('void_reason', 'Give a reason for voiding this invoice.');
  const order = await findOrder(db, orderIdOf(params.id));
  await db.transaction(async (tx) => {
    const waiting = await tx.all("SELECT id FROM server_void_requests WHERE order_id = ? AND status = 'pending'", [
      order.id,
    ]);
    if (waiting.length > 0) fail(422, 'A void request is already pending.');
    if (order.status === 'cancelled') fail(422, 'This invoice is already void.');
    if (order.amount_paid > 0) fail(422, 'Void its payments first.');
    await insertRow(tx, 'server_void_requests', {
      id: newId(),
      order_id: order.id,
      reason,
      status: 'pending',
      requested_by: user.id,
      requested_at: new Date().toISOString(),
    });
  });
  return { message: 'Void requested.' };
}

function waitingRequests(db: AppDb): Promise<VoidRequest[]> {
  return db.all<VoidRequest>(
    `SELECT asked.*, order_no, total_amount, users.name AS requester
    FROM server_void_requests asked
    JOIN orders ON orders.id = order_id
    JOIN users ON users.id = requested_by
    WHERE asked.status = 'pending'`,
  );
}

async function findRequest({ db, params }: RouteContext): Promise<VoidRequest> {
  const request = (await waitingRequests(db)).find(({ id }) => id === params.id);
  return request ?? fail(422, 'Already decided.');
}

/** In the form of the approvals queue. */
export async function waitingVoids(db: AppDb) {
  return (await waitingRequests(db)).map(({ id, order_no, total_amount, reason, requester, requested_at }) => {
    const number = invoiceNoOf(order_no);
    return {
      type: 'invoice_void',
      type_label: 'Invoice void',
      id,
      reference_no: number,
      description: `Void invoice ${number}`,
      detail: reason,
      amount: pesos(total_amount),
      requested_by: requester,
      requested_at,
      status: 'pending',
      permission: PERMISSIONS.ordersVoid,
      approve_url: `/invoices/void-requests/${id}/approve`,
      reject_url: `/invoices/void-requests/${id}/reject`,
    };
  });
}
