import { afterEach, beforeEach, expect, test } from 'vitest';

import { inTransaction } from '@/devicedb/inTransaction';
import { insertRow, saveRow } from '@/devicedb/rows';
import { issueCreditNoteTx } from '@/localapi/customers/creditNotes';
import { getSessionUser } from '@/localapi/people/users';
import type { SalesOrderDetail } from '@/rules/records/SalesOrder';
import { openShift } from '@/testing/register';
import { refusal } from '@/testing/refusal';
import { addCustomer, addDraft, addLot, addProduct } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';
import { addStaff } from '@/testing/staff';

import { completeOrder } from './completeOrder';
import { getOrderDocument } from './orderContents';

const NOW = '2026-03-02T01:00:00.000Z';

let shop: Shop;
beforeEach(async () => {
  shop = await openShop({ at: NOW });
  await addCustomer(shop.db, 'ana', { name: 'Ana Cruz', payment_terms: 'net_15' });
  await addProduct(shop.db, 'soap', { onHand: 20, vat_rate: 0.12 });
  await addProduct(shop.db, 'milk', { onHand: 30, track_batches: 1, vat_rate: 0.12 });
  await addLot(shop.db, 'late', 'milk', 20, { expiry_date: '2026-05-01' });
  await addLot(shop.db, 'soon', 'milk', 10, { expiry_date: '2026-02-28' });
  await insertRow(shop.db, 'discount_types', { id: 'half', name: 'Half', code: 'HALF', type: 'percentage', value: 50 });
});
afterEach(() => shop.close());

const soap = { product_id: 'soap', quantity: 1, unit_price: 100 };

async function complete(body: object = {}, key?: string): Promise<string> {
  const headers = key === undefined ? {} : { 'Idempotency-Key': key };
  const order = { customer_id: 'ana', items: [soap], ...body };
  const { data, status } = await shop.api.post<{ order: { id: string } }>('/orders/complete', order, { headers });
  expect(status).toBe(201);
  return data.order.id;
}

async function show(id: string) {
  return (await shop.api.get<SalesOrderDetail>(`/orders/${id}`)).data;
}

function credit(amount: number): Promise<string> {
  const note = { customerId: 'ana', reason: 'damaged', note: null, issuedBy: null, at: NOW };
  return inTransaction(shop.db, (tx) => issueCreditNoteTx(tx, { ...note, amount }));
}

/** All rows that selling could have written, and the numbers that it could have used. */
async function books() {
  const tables = [
    'orders',
    'order_items',
    'payments',
    'payment_allocations',
    'credit_applications',
    'customer_ar_ledger',
    'inventory_transactions',
    'loyalty_transactions',
  ];
  const counts = tables.map((table) => `SELECT '${table}' AS name, count(*) AS value FROM ${table}`);
  return shop.db.all(`${counts.join(' UNION ALL ')} UNION ALL SELECT key, value FROM kv WHERE key LIKE 'seq:%'`);
}

test('an order is sold completely: discount, goods, charge, payment, credit note and points', async () => {
  const shift = await openShift(shop);
  const manager = await addStaff(shop.db, 'Max', 'role_manager');
  const note = await credit(5000);
  const id = await complete({
    items: [
      { ...soap, quantity: 10 },
      { product_id: 'milk', quantity: 2, unit_price: 100 },
    ],
    order_date: '2026-02-27',
    discount_type_id: 'half',
    discount_id_number: ' 77 ',
    discount_approved_by: manager.id,
    payment_method_id: 'pm_cash',
    amount: 400,
    amount_tendered: 500,
    reference_no: 'R-1',
    bank_details: { bank_name: ' BPI ' },
    credit_applications: [{ credit_note_id: note, amount: '50' }],
  });
  const order = await show(id);
  expect(order).toMatchObject({
    order_no: 'SO-000001',
    status: 'confirmed',
    order_date: '2026-02-27T04:00:00.000Z',
    due_date: '2026-03-14T04:00:00.000Z',
    subtotal: 1200,
    discount_amount: 600,
    discount_type: { id: 'half', name: 'Half', code: 'HALF' },
    discount_id_number: '77',
    discount_approved_by: { first_name: 'Max', last_name: '' },
    total: 600,
    amount_paid: 450,
    amount_due: 150,
    payment_status: 'partial',
    settlement: { status: 'partial', tax_amount: 64.29 },
  });
  expect(order.settlement?.payments).toEqual([
    {
      id: expect.any(String),
      payment_method: { name: 'Cash' },
      amount: 400,
      change_amount: 100,
      cash_tendered: 500,
      reference_no: 'R-1',
      payment_date: '2026-02-27T04:00:00.000Z',
      created_by: { first_name: 'Owner', last_name: '' },
    },
    {
      id: expect.stringMatching(/^cn-/),
      payment_method: { name: 'Credit note CN-000001' },
      amount: 50,
      change_amount: 0,
      reference_no: 'CN-000001',
      credit_note_no: 'CN-000001',
      payment_date: NOW,
      created_by: null,
    },
  ]);
  // Sold on the Friday, the milk was still good until Saturday.
  const moved = 'SELECT batch_id, qty, transacted_at AS at FROM inventory_transactions ORDER BY rowid';
  expect(await shop.db.all(moved)).toEqual([
    { batch_id: null, qty: -10, at: order.order_date },
    { batch_id: 'soon', qty: -2, at: order.order_date },
  ]);
  expect(await shop.db.all('SELECT current_balance FROM customers')).toEqual([{ current_balance: 15_000 }]);
  expect(await shop.db.all('SELECT shift_id, points_earned FROM orders')).toEqual([
    { shift_id: shift, points_earned: 1 },
  ]);
  const { data: printed } = await shop.api.get<unknown>(`/orders/${id}/document`);
  expect(printed).toMatchObject({
    invoice_no: 'SO-000001',
    order: { order_no: 'SO-000001' },
    customer: { first_name: 'Ana' },
    items: [
      { description: 'soap', discount_amount: 500, line_total: 500 },
      { description: 'milk', line_total: 100 },
    ],
    payments: order.settlement?.payments,
  });
});

test('an order that is sent twice exists once, whatever has changed since', async () => {
  const paid = { payment_method_id: 'pm_cash', amount: 100 };
  const [first, second] = await Promise.all([complete(paid, 'k1'), complete(paid, 'k1')]);
  expect(second).toBe(first);
  const before = await books();
  await shop.db.run('UPDATE customers SET is_active = 0');
  expect(await complete({ items: [] }, 'k1')).toBe(first);
  expect(await books()).toEqual(before);
  await shop.db.run('UPDATE customers SET is_active = 1');
  expect(await complete(paid, 'k2')).not.toBe(first);
});

test('an order can be refused at any step, and leaves nothing behind', async () => {
  const note = await credit(5000);
  await addDraft(shop.db, 'held', 'milk', 20);
  const apply = (amount: unknown, credit_note_id = note) => ({ credit_applications: [{ credit_note_id, amount }] });
  const cash = { payment_method_id: 'pm_cash', amount: 100 };
  const before = await books();
  for (const [body, message, field] of [
    [{ items: [{ ...soap, quantity: 21 }] }, 'Insufficient stock for soap: have 20, need 21'],
    [{ items: [soap, { ...soap, product_id: 'milk' }] }, 'Insufficient stock for milk: have 0, need 1'],
    [{ discount_type_id: 'gone' }, 'That discount no longer exists.', 'discount_type_id'],
    [{ ...cash, payment_method_id: 'gone' }, 'Pick a payment method.', 'payment_method_id'],
    [{ ...cash, amount: '1OO' }, 'The amount must be a number.', 'amount'],
    [{ ...cash, amount: 100.01 }, 'The payment is more than the order total.'],
    [apply('x'), 'The amount must be a number.', 'credit_applications.0.amount'],
    [apply(10, 'gone'), 'Credit note not found.'],
    [apply(50.01), 'That is more than the credit note has left.'],
    [{ ...cash, amount: 60, ...apply(50) }, 'That is more than the order still owes.'],
    [{ credit_applications: ['note'] }, 'Credit note not found.'],
  ] as const) {
    await expect(complete(body)).rejects.toMatchObject(refusal(message, field));
  }
  shop.as(await addStaff(shop.db, 'Cleo', ['orders.create']));
  await expect(complete(apply(10))).rejects.toMatchObject({ response: { status: 403 } });
  expect(await books()).toEqual(before);
});

test('the credit limit applies to what is not paid at once', async () => {
  await shop.db.run('UPDATE customers SET credit_limit = 1000000, current_balance = 900000');
  const items = [{ ...soap, unit_price: 1500 }];
  const over = refusal('This would put the customer over their credit limit.');
  await expect(complete({ items })).rejects.toMatchObject(over);
  const id = await complete({ items, payment_method_id: 'pm_cash', amount: 600 });
  expect(await show(id)).toMatchObject({ amount_paid: 600, amount_due: 900 });
  const [first, second] = await Promise.allSettled([complete(), complete()]);
  expect([first, second]).toMatchObject([{ status: 'fulfilled' }, { status: 'rejected', reason: over }]);
  // A customer over the limit can still pay at once.
  await shop.db.run('UPDATE customers SET current_balance = 2000000');
  await expect(complete({ payment_method_id: 'pm_cash', amount: 99 })).rejects.toMatchObject(over);
  await complete({ payment_method_id: 'pm_cash', amount: 100 });
});

/** Sells 1500 to someone who owes 9000 of at most 10000, with what no request can say. */
async function sellPastLimit(seller: string, override: Parameters<typeof completeOrder>[2], body: object = {}) {
  await shop.db.run('UPDATE customers SET credit_limit = 1000000, current_balance = 900000');
  const order = { customer_id: 'ana', items: [{ ...soap, unit_price: 1500 }], ...body };
  const request = { method: 'post', path: '/orders/complete', params: {}, query: {}, form: null, headers: {} };
  const user = await getSessionUser(shop.db, seller);
  await completeOrder({ ...request, db: shop.db, user, body: order }, 0, override);
  const [sold] = await shop.db.all<{ by: string | null }>('SELECT credit_override_by AS "by" FROM orders');
  return sold?.by;
}

test('an order passes the limit with a manager who answers for it', async () => {
  const { id: cashier } = await addStaff(shop.db, 'Cleo', ['orders.create']);
  const { id: manager } = await addStaff(shop.db, 'Max', ['orders.create', 'approvals.act']);
  const limitApprover = { id: manager, permissions: ['approvals.act'] };
  const before = await books();
  await expect(sellPastLimit(manager, {})).rejects.toMatchObject({
    name: 'CreditLimitError',
    message: 'This would put the customer over their credit limit.',
    limit: 1_000_000,
    projected: 1_050_000,
  });
  const unapproved = 'Going past the credit limit needs a manager’s approval.';
  await expect(sellPastLimit(cashier, { overrideCreditLimit: true })).rejects.toThrow(unapproved);
  await expect(sellPastLimit(cashier, { limitApprover })).rejects.toThrow('over their credit limit');
  // The same wishes in a request come to nothing, even an owner's.
  const wishes = { overrideCreditLimit: true, override_credit_limit: true, limitApprover, limit_approver: manager };
  await expect(complete({ items: [{ ...soap, unit_price: 1500 }], ...wishes })).rejects.toMatchObject(
    refusal('This would put the customer over their credit limit.'),
  );
  expect(await books()).toEqual(before);
  expect(await sellPastLimit(cashier, { overrideCreditLimit: true, limitApprover })).toBe(manager);
});

test.each([
  [undefined, 'Max'],
  [600, null],
])('whoever may approve sells past the limit alone: with %j paid at once, by %j', async (amount, name) => {
  const { id } = await addStaff(shop.db, 'Max', ['orders.create', 'approvals.act']);
  const paid = amount && { payment_method_id: 'pm_cash', amount };
  expect(await sellPastLimit(id, { overrideCreditLimit: true }, { ...paid })).toBe(name && id);
});

test('an order reads as an invoice in centavos, as it stands at a moment', async () => {
  await shop.db.run("UPDATE customers SET address = 'Rizal St', phone = '0917'");
  const items = [{ ...soap, quantity: 3, discount_amount: 30 }];
  const id = await complete({ items, payment_method_id: 'pm_cash', amount: 50, notes: 'Ring twice' });
  const [line] = await shop.db.all('SELECT id FROM order_items');
  const item = { order_item_id: line?.id, quantity_returned: 1, condition: 'good' };
  await shop.api.post(`/orders/${id}/returns`, { reason: 'damaged', items: [item] });
  const application = { order_id: id, amount: 20 };
  await shop.api.post(`/credit-notes/${await credit(5000)}/apply`, application);
  const due = '2026-03-17T01:00:00.000Z';
  expect(await getOrderDocument(shop.db, id, due)).toEqual({
    id,
    orderId: id,
    invoiceNo: 'SO-000001',
    orderNo: 'SO-000001',
    customerId: 'ana',
    customerName: 'Ana Cruz',
    customerAddress: 'Rizal St',
    customerPhone: '0917',
    issueDate: NOW,
    dueDate: due,
    total: 27_000,
    paid: 7000,
    balance: 20_000,
    status: 'open',
    overdue: false,
    terms: 'net_15',
    subtotal: 27_000,
    discountAmount: 0,
    taxAmount: 2893,
    vatableSales: 24_107,
    vatExemptSales: 0,
    zeroRatedSales: 0,
    voidReason: null,
    notes: 'Ring twice',
    deliveryDate: null,
    items: [
      {
        id: line?.id,
        productId: 'soap',
        productName: 'soap',
        unit: 'pc',
        sellUom: null,
        quantity: 3,
        unitPrice: 10_000,
        discountAmount: 3000,
        lineTotal: 27_000,
        returnedQty: 1,
      },
    ],
    payments: [expect.objectContaining({ paymentNo: 'PAY-000001', amount: 5000, paidAt: NOW, methodName: 'Cash' })],
    credits: [expect.objectContaining({ cnNo: 'CN-000001', amount: 2000, appliedAt: NOW })],
  });
  expect(await getOrderDocument(shop.db, id, '2026-03-17T01:00:00.001Z')).toMatchObject({ overdue: true });
  expect(await getOrderDocument(shop.db, 'gone')).toBeNull();
});

test.each([
  [{ status: 'cancelled' }, { status: 'void', balance: 0, overdue: false }],
  [{ amount_paid: 10_000 }, { status: 'paid', balance: 0, overdue: false }],
  [
    { due_date: null, terms: null },
    { status: 'open', balance: 10_000, overdue: true, dueDate: NOW, terms: 'cod' },
  ],
])('an invoice with %j is %j', async (changes, expected) => {
  const id = await complete();
  await saveRow(shop.db, 'orders', id, changes);
  expect(await getOrderDocument(shop.db, id, '2026-06-01')).toMatchObject(expected);
});

test('an order lists each discount card once', async () => {
  const off = { ...soap, discount_amount: 1 };
  const ana = { ...off, discount_id_number: 'A-1' };
  const items = [ana, { ...off, discount_id_number: 'B-2' }, ana, { ...soap, discount_id_number: 'C-3' }];
  const id = await complete({ items, discount_type_id: 'half', discount_id_number: 'B-2' });
  expect(await show(id)).toMatchObject({ discount_id_number: 'B-2, A-1' });
});

test('an order keeps the approver of its discount, even if they have left since', async () => {
  const { id: approver } = await addStaff(shop.db, 'Max', 'role_manager');
  await shop.db.run('UPDATE users SET is_active = 0 WHERE id = ?', [approver]);
  const id = await complete({ discount_type_id: 'half', discount_approved_by: approver });
  expect(await show(id)).toMatchObject({ total: 50, discount_approved_by: { first_name: 'Max' } });
});
