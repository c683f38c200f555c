import type { AppDbTx } from '@/devicedb/AppDb';
import { insertRow } from '@/devicedb/rows';
import { getOpenShiftId } from '@/localapi/core/openShift';
import { fail } from '@/localapi/core/replies';
import { nextRefTx } from '@/localapi/core/sequences';
import { UserError } from '@/localapi/core/UserError';
import { postEntryTx } from '@/localapi/customers/arLedger';
import { issueCreditNoteTx } from '@/localapi/customers/creditNotes';
import { reversePointsTx } from '@/localapi/customers/loyalty';
import { isPostedOrder, orderDue, type OrderRow } from '@/localapi/customers/orderAccount';
import type { SqlValue } from '@/platform/database/driver';
import { formatPeso } from '@/rules/money';
import { roundQty } from '@/rules/roundQty';

import {
  restockReturnTx,
  returnedLineRow,
  soldLinesSql,
  totalRefund,
  valueReturn,
  type ReturnedLine,
  type SoldLine,
} from './returnedLines';
import { creditActionOf, type ReturnedItem } from './returnRequest';

/** What a return's answer tells, as it is stored. */
export interface OrderReturnRow {
  id: string;
  return_no: string | null;
  status: 'pending' | 'completed' | 'rejected';
  amount: number;
}

/** Goods that come back, or are to come back once a manager has approved it. */
export interface GoodsBack {
  id: string;
  items: readonly ReturnedItem[];
  reason: string;
  /** As it was asked for. */
  creditAction: string;
  note: string | null;
  requestedBy: string;
}

/** A request holds its goods until it is reviewed: no other one can ask for them. */
export const LINES_TO_ASK_FOR = linesLeftBy("status <> 'rejected'");
const LINES_TO_RETURN = linesLeftBy("status = 'completed'");

export async function findSoldOrder(tx: AppDbTx, id = ''): Promise<OrderRow> {
  const [order] = await tx.all<OrderRow>('SELECT * FROM orders WHERE id = ?', [id]);
  if (!order || !isPostedOrder(order)) fail(422, 'Nothing was delivered on this order yet — confirm it first.');
  return order;
}

/** Leaves the return to a manager. Until then nothing moves. */
export async function requestReturnTx(tx: AppDbTx, order: OrderRow, goods: GoodsBack): Promise<OrderReturnRow> {
  const returned = valueReturn(await tx.all<SoldLine>(LINES_TO_ASK_FOR, [order.id]), goods.items, 'order');
  const now = new Date().toISOString();
  return insertReturnTx(tx, order, goods, returned, {
    return_no: null,
    status: 'pending',
    credit_action: goods.creditAction,
    created_at: now,
    requested_at: now,
  });
}

/** Takes the goods back: into stock if they can be sold again, and off what the customer owes or has paid. */
export async function takeBackTx(
  tx: AppDbTx,
  order: OrderRow,
  goods: GoodsBack & { approvedBy: string; requestedAt: string | null },
): Promise<OrderReturnRow> {
  const { id, items, requestedBy: userId } = goods;
  const sold = await tx.all<SoldLine>(LINES_TO_RETURN, [order.id]);
  const returned = valueReturn(sold, items, 'order');
  const creditAction = creditActionOf(goods.creditAction);
  const at = new Date().toISOString();
  const returnNo = await nextRefTx(tx, 'RET');
  const note = `${returnNo} · ${order.order_no}`;
  const settlement = { id, amount: totalRefund(returned), note, userId, at };
  const made = await insertReturnTx(tx, order, goods, returned, {
    return_no: returnNo,
    status: 'completed',
    credit_action: creditAction,
    credit_note_id: await SETTLE[creditAction](tx, order, settlement),
    shift_id: creditAction === 'refund' ? await getOpenShiftId(tx) : null,
    approved_by: goods.approvedBy,
    created_at: at,
    requested_at: goods.requestedAt,
  });
  await restockReturnTx(tx, returned, {
    referenceType: 'order',
    referenceId: order.id,
    returnReferenceType: 'order_return',
    returnReferenceId: id,
    note,
    at,
  });
  if (isEverythingBack(sold, returned)) {
    await reversePointsTx(tx, { source: 'order', referenceId: order.id, docNo: order.order_no, userId, at });
  }
  return made;
}

interface Settlement {
  id: string;
  amount: number;
  note: string;
  userId: string;
  at: string;
}

/** What becomes of the money. The result is the id of the credit note that it takes, or null. */
const SETTLE = { adjust_order: deductTx, credit_note: creditTx, refund: refundTx, none: async () => null };

/** Lowers what the order still owes. What was paid already comes back as a credit note. */
async function deductTx(tx: AppDbTx, order: OrderRow, settlement: Settlement): Promise<string | null> {
  const { amount } = settlement;
  const deducted = Math.min(amount, Math.max(0, orderDue(order)));
  if (deducted > 0) {
    await postTx(tx, order, settlement, { entryType: 'credit_note', credit: deducted });
    await tx.run('UPDATE orders SET amount_paid = amount_paid + ? WHERE id = ?', [deducted, order.id]);
  }
  return amount > deducted ? creditTx(tx, order, { ...settlement, amount: amount - deducted }) : null;
}

async function creditTx(tx: AppDbTx, order: OrderRow, settlement: Settlement): Promise<string> {
  const { id, amount, note, userId, at } = settlement;
  return issueCreditNoteTx(tx, {
    customerId: order.customer_id,
    amount,
    reason: 'goods_returned',
    source: { type: 'order_return', id },
    note,
    issuedBy: userId,
    at,
  });
}

/** Pays from the drawer, at most what was paid on the order. The customer's balance stays as it is. */
async function refundTx(tx: AppDbTx, order: OrderRow, settlement: Settlement): Promise<null> {
  const { amount, note } = settlement;
  const [money] = await tx.all<{ paid: number }>(
    `SELECT max(0, (
        SELECT total(allocations.amount) FROM payment_allocations allocations JOIN payments ON payments.id = payment_id
        WHERE order_id = ?1 AND status = 'completed'
      ) + (SELECT total(amount) FROM credit_applications WHERE order_id = ?1) - (
        SELECT total(amount) FROM order_returns
        WHERE order_id = ?1 AND status = 'completed' AND credit_action = 'refund'
      )) AS paid`,
    [order.id],
  );
  const paid = money?.paid ?? 0;
  if (amount > paid) {
    throw new UserError(
      paid > 0
        ? `Only ${formatPeso(paid)} was paid on this order, so that is the most that can be refunded in cash. Deduct the rest from the account instead.`
        : 'Nothing has been paid on this order yet, so there is no cash to refund. Deduct it from the account instead.',
    );
  }
  await postTx(tx, order, settlement, { entryType: 'credit_note', credit: amount });
  const handedOver = { ...settlement, note: `Cash refund · ${note}` };
  await postTx(tx, order, handedOver, { entryType: 'adjustment', debit: amount });
  return null;
}

async function postTx(
  tx: AppDbTx,
  { customer_id: customerId }: OrderRow,
  { id, note, at }: Settlement,
  entry: Pick<Parameters<typeof postEntryTx>[1], 'entryType' | 'debit' | 'credit'>,
): Promise<void> {
  const reference = { referenceType: 'order_return', referenceId: id, note, transactionDate: at };
  await postEntryTx(tx, { customerId, ...reference, ...entry });
}

async function insertReturnTx(
  tx: AppDbTx,
  order: OrderRow,
  { id, reason, note, requestedBy }: GoodsBack,
  returned: readonly ReturnedLine[],
  columns: Pick<OrderReturnRow, 'return_no' | 'status'> & Record<string, SqlValue>,
): Promise<OrderReturnRow> {
  const amount = totalRefund(returned);
  await insertRow(tx, 'order_returns', {
    id,
    order_id: order.id,
    customer_id: order.customer_id,
    amount,
    reason,
    note,
    processed_by: requestedBy,
    ...columns,
  });
  await Promise.all(
    returned.map((item) =>
      insertRow(tx, 'order_return_items', { ...returnedLineRow(id, item), order_item_id: item.line.id }),
    ),
  );
  return { id, amount, return_no: columns.return_no, status: columns.status };
}

function isEverythingBack(sold: readonly SoldLine[], returned: readonly ReturnedLine[]): boolean {
  const before = sold.reduce((sum, line) => sum + line.quantity - line.returned, 0);
  return roundQty(returned.reduce((left, { quantity }) => left - quantity, before)) <= 0;
}

function linesLeftBy(returns: string): string {
  return soldLinesSql({
    lines: 'order_items',
    document: 'order_id',
    returnedLines: 'order_return_items',
    line: 'order_item_id',
    returns: `SELECT id FROM order_returns WHERE order_id = ?1 AND ${returns}`,
  });
}
