import type { AppDbTx } from '@/devicedb/AppDb';
import { inTransaction } from '@/devicedb/inTransaction';
import { requirePermission } from '@/localapi/core/guards';
import { instantOf } from '@/localapi/core/instantOf';
import { trimmed } from '@/localapi/core/params';
import { invalid, ok } from '@/localapi/core/replies';
import { requestId } from '@/localapi/core/requestId';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { PERMISSIONS } from '@/rules/permissions';
import { text } from '@/rules/wire';

import { applyCreditNoteTx } from './creditNotes';
import { findCustomer } from './customers';
import { onAccountBalance } from './onAccountBalance';
import { findOrder, isPostedOrder, orderDue, OPEN_SQL } from './orderAccount';
import { collectPaymentTx } from './payments';
import { voidPaymentTx } from './paymentVoids';
import { readCredits, readTender } from './tender';

export function registerPayments(router: Router): void {
  router.post('/payments/orders/:id/apply', payOrder);
  router.post('/payments/customers/:id/allocate', payAccount);
  router.post('/payments/:id/void', voidPayment);
}

/** One order, paid with money, credit notes, or both. A repeated request takes nothing more. */
async function payOrder(context: RouteContext) {
  const user = requirePermission(context, PERMISSIONS.arCollect);
  const { body, db, params } = context;
  const id = await requestId(context);
  const paymentNo = await inTransaction(db, async (tx) => {
    const earlier = await getEarlier(tx, id);
    if (earlier) return earlier.payment_no;
    const order = await findOrder(tx, params.id);
    const credits = readCredits(body);
    if (credits.length > 0) requirePermission(context, PERMISSIONS.creditNotesApply);
    const tender = await readTender(tx, body, 'cash_tendered');
    const at = instantOf(body.payment_date, 'payment_date');
    const total = credits.reduce((sum, { amount }) => sum + amount, tender?.amount ?? 0);
    if (total <= 0 || (credits.length === 0 && !tender)) invalid('amount', 'Enter an amount above zero.');
    if (!isPostedOrder(order) || total > orderDue(order)) {
      invalid('amount', 'That is more than the order still owes.');
    }
    // Voided first, so that the order has room for all of the money.
    for (const [index, credit] of credits.entries()) {
      await applyCreditNoteTx(tx, { ...credit, ...(index === 0 && { id }), orderId: order.id, at });
    }
    if (!tender) return null;
    const collection = { id, customerId: order.customer_id, note: trimmed(body.notes), orderIds: [order.id], at };
    return (await collectPaymentTx(tx, { ...tender, ...collection, receivedBy: user.id })).paymentNo;
  });
  return { payment: paymentNo === null ? null : { id, payment_no: paymentNo } };
}

/** What an earlier request with the same key has recorded: a payment, or only credit notes. */
async function getEarlier(tx: AppDbTx, id: string): Promise<{ payment_no: string | null } | undefined> {
  const [earlier] = await tx.all<{ payment_no: string | null }>(
    `SELECT payment_no FROM payments WHERE id = ?1
    UNION ALL SELECT NULL FROM credit_applications WHERE id = ?1`,
    [id],
  );
  return earlier;
}

/** One amount for chosen orders, or for everything that the customer owes. A repeated request takes nothing more. */
async function payAccount(context: RouteContext) {
  const user = requirePermission(context, PERMISSIONS.arCollect);
  const { body, db, params } = context;
  const orderIds = Array.isArray(body.order_ids) ? body.order_ids.map(text) : [];
  const id = await requestId(context);
  await db.transaction(async (tx) => {
    if (await getEarlier(tx, id)) return;
    const { id: customerId } = await findCustomer(tx, params.id);
    const tender = (await readTender(tx, body, 'cash_tendered')) ?? invalid('amount', 'Enter an amount above zero.');
    const at = instantOf(body.payment_date, 'payment_date');
    if (tender.amount > (await mostToPay(tx, customerId, orderIds))) {
      invalid('amount', `That is more than ${orderIds.length > 0 ? 'these orders owe' : 'the customer owes'}.`);
    }
    const collection = { id, customerId, note: trimmed(body.notes), orderIds, at };
    await collectPaymentTx(tx, { ...tender, ...collection, receivedBy: user.id });
  });
  return ok({ data: [{ id }] }, 201);
}

async function mostToPay(tx: AppDbTx, customerId: string, orderIds: readonly string[]): Promise<number> {
  const [open] = await tx.all<{ due: number }>(
    `SELECT ifnull(sum(total_amount - amount_paid), 0) AS due FROM orders
    WHERE customer_id = ?1 AND ${OPEN_SQL}
      AND (?2 = '[]' OR id IN (SELECT value FROM json_each(?2)))`,
    [customerId, JSON.stringify(orderIds)],
  );
  const due = open?.due ?? 0;
  return orderIds.length > 0 ? due : due + Math.max(0, await onAccountBalance(tx, customerId));
}

async function voidPayment(context: RouteContext) {
  requirePermission(context, PERMISSIONS.paymentsVoid);
  const { body, db, params } = context;
  const reason = trimmed(body.void_reason) ?? invalid('void_reason', 'Give a reason for voiding this payment.');
  await db.transaction((tx) => voidPaymentTx(tx, params.id ?? '', reason));
  return { message: 'Payment voided.' };
}
