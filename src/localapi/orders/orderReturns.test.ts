import { afterEach, beforeEach, expect, test } from 'vitest';

import type { OrderReturn, ReturnableLine, ReturnHistory, ReturnOutcome } from '@/rules/records/ReturnRecord';
import type { SalesOrderDetail } from '@/rules/records/SalesOrder';
import { refusal } from '@/testing/refusal';
import { openShift } from '@/testing/register';
import { addCustomer, addLot, addProduct } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';
import { addStaff } from '@/testing/staff';

import { createOrderReturn } from './orderReturns';

let shop: Shop;
let clerk: { id: string };
beforeEach(async () => {
  shop = await openShop({ at: '2026-03-02T01:00:00.000Z' });
  clerk = await addStaff(shop.db, 'Cora', ['orders.read', 'orders.return']);
  await addStaff(shop.db, 'Max Del Rio', ['orders.return.approve'], '5555');
  await addCustomer(shop.db, 'ana');
  await addProduct(shop.db, 'milk', { onHand: 30, track_batches: 1 });
  await addLot(shop.db, 'late', 'milk', 20, { expiry_date: '2026-05-01' });
  await addLot(shop.db, 'soon', 'milk', 10, { expiry_date: '2026-04-01' });
});
afterEach(() => shop.close());

/** Five cartons for 500 in total, of which this amount is paid at once. */
async function order(paid = 0): Promise<string> {
  const { data } = await shop.api.post<{ order: { id: string } }>('/orders/complete', {
    customer_id: 'ana',
    items: [{ product_id: 'milk', quantity: 5, unit_price: 100 }],
    ...(paid > 0 && { payment_method_id: 'pm_cash', amount: paid }),
  });
  return data.order.id;
}

async function returnable(id: string) {
  return (await shop.api.get<{ data: ReturnableLine[] }>(`/orders/${id}/returnable-items`)).data.data;
}

async function giveBack(id: string, quantity: unknown, body: object = {}, headers = {}) {
  const [line] = await shop.db.all<{ id: string }>('SELECT id FROM order_items WHERE order_id = ?', [id]);
  const item = { order_item_id: line?.id, quantity_returned: quantity, condition: 'good', is_restockable: true };
  const request = { reason: 'damaged', items: [item], ...body };
  const { data, status } = await shop.api.post<{ data: ReturnOutcome }>(`/orders/${id}/returns`, request, { headers });
  expect(status).toBe(201);
  return data.data;
}

async function history(id: string) {
  return (await shop.api.get<ReturnHistory<OrderReturn>>(`/orders/${id}/returns`)).data;
}

async function review(id: string, request: ReturnOutcome, decision: 'approve' | 'reject', body = {}) {
  const headers = { 'X-Approver-Pin': '5555' };
  return (await shop.api.patch<unknown>(`/orders/${id}/returns/${request.id}/${decision}`, body, { headers })).data;
}

const table = (sql: string) => shop.db.all(sql);
const points = () => table('SELECT balance FROM loyalty_accounts');

async function books(id: string) {
  const { data } = await shop.api.get<SalesOrderDetail>(`/orders/${id}`);
  const [account] = await shop.db.all<{ balance: number; ledger: number; credit: number }>(
    `SELECT current_balance / 100 AS balance, (SELECT sum(debit - credit) / 100 FROM customer_ar_ledger) AS ledger,
      (SELECT ifnull(sum(remaining), 0) / 100 FROM credit_notes) AS credit
    FROM customers WHERE id = 'ana'`,
  );
  expect(account?.ledger).toBe(account?.balance);
  return { paid: data.amount_paid, balance: account?.balance, credit: account?.credit };
}

test.each([
  // The part of the 500 that the customer still owes is reduced first.
  ['account_credit', 200, { paid: 500, balance: -100, credit: 100 }],
  ['adjust_order', 0, { paid: 400, balance: 100, credit: 0 }],
  ['adjust_invoice', 500, { paid: 500, balance: -400, credit: 400 }],
  ['credit_note', 200, { paid: 200, balance: -100, credit: 400 }],
  ['refund', 400, { paid: 400, balance: 100, credit: 0 }],
  ['replacement', 200, { paid: 200, balance: 300, credit: 0 }],
  [undefined, 200, { paid: 200, balance: 300, credit: 0 }],
])('four of five back by "%s" when %d of 500 was paid', async (action, paid, expected) => {
  const id = await order(paid);
  expect(await giveBack(id, 4, { credit_action: action })).toEqual({
    id: expect.any(String),
    return_no: 'RET-000001',
    approval_status: 'approved',
    total_return_value: 400,
  });
  expect(await books(id)).toEqual(expected);
  expect(await table('SELECT qty_on_hand FROM inventory')).toEqual([{ qty_on_hand: 29 }]);
});

test('cash is refunded up to the amount paid, from the open drawer', async () => {
  const unpaid = await order();
  const nothing =
    'Nothing has been paid on this order yet, so there is no cash to refund. Deduct it from the account instead.';
  await expect(giveBack(unpaid, 1, { credit_action: 'refund' })).rejects.toMatchObject(refusal(nothing));
  expect(await history(unpaid)).toEqual({ data: [], summary: { return_count: 0, total_returned_value: 0 } });

  const shift = await openShift(shop, 1000);
  const id = await order(250);
  await giveBack(id, 2, { credit_action: 'refund' });
  const most =
    'Only ₱50.00 was paid on this order, so that is the most that can be refunded in cash. Deduct the rest from the account instead.';
  await expect(giveBack(id, 1, { credit_action: 'refund' })).rejects.toMatchObject(refusal(most));
  const { data: summary } = await shop.api.get<unknown>(`/pos/sessions/${shift}/summary`);
  expect(summary).toMatchObject({ expected_cash: 1050, refund_amount: 200 });
  expect(await table("SELECT entry_type, debit, credit, note FROM customer_ar_ledger WHERE note LIKE '%RET%'")).toEqual(
    [
      { entry_type: 'credit_note', debit: 0, credit: 20_000, note: 'RET-000001 · SO-000002' },
      { entry_type: 'adjustment', debit: 20_000, credit: 0, note: 'Cash refund · RET-000001 · SO-000002' },
    ],
  );
});

type Return = Partial<Parameters<typeof createOrderReturn>[1]>;

/** A return that names its people and for how long a credit note serves, as no request can. */
async function takeBack(orderId: string, quantity: number, how: Return) {
  const [line] = await shop.db.all<{ id: string }>('SELECT id FROM order_items WHERE order_id = ?', [orderId]);
  return createOrderReturn(shop.db, {
    orderId,
    items: [{ lineId: line?.id ?? '', quantity, condition: 'damaged', restock: 0 }],
    reason: 'damaged',
    creditAction: 'none',
    note: null,
    actor: { id: 'ben', permissions: ['pos.transactions.return'] },
    ...how,
  });
}

test.each([
  ['credit_note', 30, [{ remaining: 40_000, expires_at: '2026-04-01' }]],
  ['credit_note', undefined, [{ remaining: 40_000, expires_at: null }]],
  // 300 are deducted, and nobody asked for a note of the 100 that were paid.
  ['adjust_order', 30, [{ remaining: 10_000, expires_at: null }]],
])('400 back by "%s" of %j days', async (creditAction, creditNoteValidDays, notes) => {
  const id = await order(200);
  const made = await takeBack(id, 4, { creditAction, creditNoteValidDays });
  expect(made).toEqual({
    id: expect.any(String),
    returnNo: 'RET-000001',
    refundAmount: 40_000,
    creditNoteId: expect.any(String),
  });
  expect(await table('SELECT remaining, expires_at FROM credit_notes')).toEqual(notes);
});

test('a return without a request needs its people’s rights, and an order that stands', async () => {
  const id = await order(500);
  const draft = { customer_id: 'ana', items: [{ product_id: 'milk', quantity: 1, unit_price: 1 }] };
  const { data } = await shop.api.post<{ id: string }>('/orders', draft);
  const dropped = await order();
  await shop.api.post(`/orders/${dropped}/void`, { void_reason: 'by mistake' });
  const approver = { id: 'max', permissions: ['pos.transactions.return.approve'] };
  for (const [from, how, message] of [
    [id, { actor: approver }, 'You can’t process returns.'],
    [id, { creditAction: 'refund' }, 'A cash refund needs a manager’s approval.'],
    [data.id, {}, 'Confirm the order before returning items from it.'],
    [dropped, {}, 'A void order can’t take returns.'],
    ['gone', {}, 'Order not found.'],
    [id, { items: [] }, 'Pick at least one item to return.'],
    [id, { reason: 'broken' }, 'Pick a reason.'],
  ] as const) {
    await expect(takeBack(from, 1, how)).rejects.toThrow(message);
  }
  expect(await table('SELECT * FROM order_returns')).toEqual([]);
  await takeBack(id, 1, { creditAction: 'refund', approver });
  expect(await table('SELECT processed_by, approved_by FROM order_returns')).toEqual([
    { processed_by: 'ben', approved_by: 'max' },
  ]);
});

test('a credit note that a request asks for never expires', async () => {
  const id = await order(500);
  const wishes = { creditNoteValidDays: 1, credit_note_valid_days: 1, at: '2020-01-01' };
  await giveBack(id, 1, { credit_action: 'credit_note', ...wishes });
  expect(await table('SELECT expires_at, issued_at FROM credit_notes')).toEqual([
    { expires_at: null, issued_at: '2026-03-02T01:00:00.000Z' },
  ]);
});

test('a request reserves its goods until a manager turns it into a return', async () => {
  const id = await order();
  shop.as(clerk);
  const request = await giveBack(id, 2, { credit_action: 'account_credit', reason: 'customer_changed_mind' });
  expect(request).toEqual({
    id: expect.any(String),
    return_no: null,
    approval_status: 'pending',
    total_return_value: 200,
  });
  expect(await returnable(id)).toMatchObject([{ returnable_quantity: 3, line_total: 500, refunded_amount: 200 }]);
  await expect(giveBack(id, 4)).rejects.toMatchObject(refusal('milk: only 3 left to return.'));
  expect(await books(id)).toEqual({ paid: 0, balance: 500, credit: 0 });
  await expect(shop.api.patch(`/orders/${id}/returns/${request.id}/approve`)).rejects.toMatchObject({
    response: { status: 403 },
  });

  shop.at('2026-03-02T05:00:00.000Z');
  expect(await review(id, request, 'approve')).toEqual({
    message: 'Return approved.',
    data: { id: expect.not.stringMatching(request.id), return_no: 'RET-000001' },
  });
  expect(await books(id)).toEqual({ paid: 200, balance: 300, credit: 0 });
  expect(await table("SELECT batch_id, qty FROM inventory_transactions WHERE type = 'sale_return'")).toEqual([
    { batch_id: 'soon', qty: 2 },
  ]);
  expect(await history(id)).toEqual({
    data: [
      {
        id: expect.any(String),
        return_no: 'RET-000001',
        approval_status: 'approved',
        reason: 'customer_changed_mind',
        credit_action: 'account_credit',
        total_return_value: 200,
        requested_at: '2026-03-02T01:00:00.000Z',
        created_at: '2026-03-02T05:00:00.000Z',
        items: [{ product_name: 'milk', quantity_returned: 2, return_value: 200 }],
        approved_by: { first_name: 'Max', last_name: 'Del Rio' },
        rejection_reason: null,
      },
    ],
    summary: { return_count: 1, total_returned_value: 200 },
  });
  await expect(review(id, request, 'approve')).rejects.toMatchObject({
    response: { status: 404, data: { message: 'Return not found.' } },
  });
});

test('a manager can reject a request once, with a reason', async () => {
  const id = await order();
  shop.as(clerk);
  const request = await giveBack(id, 2, { credit_action: 'replacement' });
  const reason = 'Give a reason for rejecting this return.';
  await expect(review(id, request, 'reject', { rejection_reason: ' ' })).rejects.toMatchObject(
    refusal(reason, 'rejection_reason'),
  );
  expect(await review(id, request, 'reject', { rejection_reason: ' Opened ' })).toEqual({
    message: 'Return rejected.',
  });
  expect((await history(id)).data).toMatchObject([
    {
      return_no: null,
      approval_status: 'rejected',
      credit_action: 'replacement',
      rejection_reason: 'Opened',
      approved_by: { first_name: 'Max' },
    },
  ]);
  expect(await returnable(id)).toMatchObject([{ returnable_quantity: 5 }]);
  await expect(review(id, request, 'approve')).rejects.toMatchObject(refusal('This return was already reviewed.'));
});

test('approving a return whose goods are gone changes nothing about the request', async () => {
  const id = await order(500);
  shop.as(clerk);
  const request = await giveBack(id, 2, { credit_action: 'refund' });
  shop.as('owner');
  await giveBack(id, 4, { credit_action: 'credit_note' });
  const before = await history(id);
  await expect(review(id, request, 'approve')).rejects.toMatchObject(refusal('milk: only 1 left to return.'));
  expect(await history(id)).toEqual(before);
  expect(await table('SELECT qty_on_hand FROM inventory')).toEqual([{ qty_on_hand: 29 }]);
});

test('two approvals at the same time make one return, and so does pressing a button twice', async () => {
  const id = await order();
  shop.as(clerk);
  const ask = () => giveBack(id, 1, {}, { 'Idempotency-Key': 'one' });
  const [request, again] = await Promise.all([ask(), ask()]);
  expect(again).toEqual(request);
  const outcomes = await Promise.allSettled([review(id, request, 'approve'), review(id, request, 'approve')]);
  expect(outcomes.map(({ status }) => status)).toEqual(['fulfilled', 'rejected']);
  // The first answer was lost, and the manager was quicker than the clerk.
  expect(await ask()).toMatchObject({ return_no: 'RET-000001', approval_status: 'approved' });
  shop.as('owner');
  const press = () => giveBack(id, 1, {}, { 'Idempotency-Key': 'two' });
  expect(await press()).toEqual(await press());
  expect((await history(id)).summary).toEqual({ return_count: 2, total_returned_value: 200 });
});

test('points are only taken back once everything is returned', async () => {
  await shop.api.put('/loyalty/config', { earn_rate: 0.1 });
  const id = await order();
  await giveBack(id, 4);
  expect(await points()).toEqual([{ balance: 50 }]);
  await giveBack(id, 1);
  expect(await points()).toEqual([{ balance: 0 }]);
});

test('only goods that were sold can come back, and in the units of the sale', async () => {
  const undelivered = refusal('Nothing was delivered on this order yet — confirm it first.');
  const draft = { customer_id: 'ana', items: [{ product_id: 'milk', quantity: 1, unit_price: 1 }] };
  const { data } = await shop.api.post<{ id: string }>('/orders', draft);
  await expect(giveBack(data.id, 1)).rejects.toMatchObject(undelivered);
  await expect(giveBack('gone', 1)).rejects.toMatchObject(undelivered);
  expect(await returnable(data.id)).toEqual([]);

  const id = await order();
  await expect(giveBack(id, 1, { reason: 'broken' })).rejects.toMatchObject(refusal('Pick a reason.', 'reason'));
  for (const credit_action of ['cash', 7, '', {}]) {
    await expect(giveBack(id, 1, { credit_action })).rejects.toMatchObject(
      refusal('Pick a credit action.', 'credit_action'),
    );
  }
  await expect(giveBack(id, 1, { items: [{ quantity_returned: 1, condition: 'good' }] })).rejects.toMatchObject(
    refusal('One of those items isn’t on this order.'),
  );
});
