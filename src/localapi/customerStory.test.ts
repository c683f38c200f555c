import { afterEach, beforeEach, expect, test } from 'vitest';

import type { CustomerRecord } from '@/rules/records/CustomerRecord';
import type { PosSessionSummary } from '@/rules/records/PosSession';
import type { ReturnableLine } from '@/rules/records/ReturnRecord';
import { fullDisk } from '@/testing/fullDisk';
import { openShift, sell, tenders } from '@/testing/register';
import { addCustomer, addLot, addProduct } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';

let shop: Shop;
let shift: string;
beforeEach(async () => {
  shop = await openShop();
  await addCustomer(shop.db, 'ana');
  await addProduct(shop.db, 'soap', { onHand: 1000, selling_price: 10_000, vat_rate: 0.12 });
  await addProduct(shop.db, 'milk', { onHand: 1000, track_batches: 1, vat_rate: 0.12 });
  await addLot(shop.db, 'soon', 'milk', 15, { expiry_date: '2026-03-09' });
  await addLot(shop.db, 'late', 'milk', 985, { expiry_date: '2026-09-01' });
  await shop.db.run("INSERT INTO payment_methods (id, name, type) VALUES ('account', 'On account', 'account')");
  shift = await openShift(shop, 1000);
});
afterEach(() => shop.close());

/** All places where two of the books disagree. */
const DISAGREEMENTS = `
  SELECT 'balance of ' || name AS what, current_balance AS told, ledger AS found
  FROM customers JOIN (SELECT customer_id, sum(debit - credit) AS ledger FROM customer_ar_ledger GROUP BY 1)
    ON customer_id = customers.id
  WHERE current_balance <> ledger
  UNION ALL
  SELECT 'paid on ' || order_no, amount_paid, settled FROM (
    SELECT order_no, amount_paid, (
        SELECT total(a.amount) FROM payment_allocations a JOIN payments ON payments.id = payment_id
        WHERE order_id = orders.id AND status = 'completed'
      ) + (
        SELECT total(amount) FROM credit_applications WHERE order_id = orders.id
      ) + (
        SELECT total(r.amount - ifnull(n.amount, 0)) FROM order_returns r LEFT JOIN credit_notes n ON n.id = credit_note_id
        WHERE order_id = orders.id AND r.status = 'completed' AND credit_action = 'adjust_order'
      ) AS settled
    FROM orders
  ) WHERE amount_paid <> settled
  UNION ALL
  SELECT 'stock of ' || product_id, qty_on_hand, 1000 + moved
  FROM inventory JOIN (SELECT product_id, sum(qty) AS moved FROM inventory_transactions GROUP BY 1) USING (product_id)
  WHERE qty_on_hand <> 1000 + moved
  UNION ALL
  SELECT 'lots', sum(qty_remaining), 1000 + (SELECT total(qty) FROM inventory_transactions WHERE batch_id IS NOT NULL)
  FROM product_batches HAVING sum(qty_remaining) <> 1000 + (
    SELECT total(qty) FROM inventory_transactions WHERE batch_id IS NOT NULL
  )`;

/** What Ana owes and what the drawer should contain, after checking that all books agree. */
async function books() {
  expect(await shop.db.all(DISAGREEMENTS)).toEqual([]);
  const [{ data: customer }, { data: summary }] = await Promise.all([
    shop.api.get<CustomerRecord>('/customers/ana'),
    shop.api.get<PosSessionSummary>(`/pos/sessions/${shift}/summary`),
  ]);
  return [customer.current_balance, summary.expected_cash];
}

async function post<T = { id: string }>(url: string, body: object): Promise<T> {
  return (await shop.api.post<T>(url, body)).data;
}

const cash = (amount: number) => ({ payment_method_id: 'pm_cash', amount });
const milk = (quantity: number) => ({ customer_id: 'ana', items: [{ product_id: 'milk', quantity, unit_price: 50 }] });

async function complete(body: object) {
  return (await post<{ order: { id: string } }>('/orders/complete', body)).order.id;
}

async function giveBack(
  url: string,
  id: 'order_item_id' | 'pos_transaction_item_id',
  quantity: number,
  body: object = {},
) {
  const { data } = await shop.api.get<{ data: ReturnableLine[] }>(`${url}/returnable-items`);
  const item = { [id]: data.data[0]?.id, quantity_returned: quantity, condition: 'good', is_restockable: true };
  await post(`${url}/returns`, { reason: 'wrong_item', items: [item], ...body });
}

test('the books agree after every document of a customer, and after it is voided', async () => {
  expect(await books()).toEqual([0, 1000]);

  const sale = await sell(shop, shift, {
    customer_id: 'ana',
    items: [{ product_id: 'soap', quantity: 3, unit_price: 100 }],
    payments: tenders({ account: 200, pm_cash: 100 }),
  });
  expect(await books()).toEqual([200, 1100]);

  const draft = await post('/orders', milk(20));
  expect(await books()).toEqual([200, 1100]);
  await shop.api.put(`/orders/${draft.id}/status`, { status: 'confirmed' });
  expect(await books()).toEqual([1200, 1100]);

  const paid = await complete({ ...milk(10), ...cash(200), amount_tendered: 500 });
  expect(await books()).toEqual([1500, 1300]);

  const voided = await complete(milk(1));
  expect(await books()).toEqual([1550, 1300]);
  await post(`/orders/${voided}/void`, { void_reason: 'Wrong customer' });
  expect(await books()).toEqual([1500, 1300]);

  const { payment } = await post<{ payment: { id: string } }>(`/payments/orders/${draft.id}/apply`, cash(400));
  expect(await books()).toEqual([1100, 1700]);
  await post(`/payments/${payment.id}/void`, { void_reason: 'Typed twice' });
  expect(await books()).toEqual([1500, 1300]);

  await post('/payments/customers/ana/allocate', cash(1100));
  expect(await books()).toEqual([400, 2400]);

  const note = await post('/credit-notes', { customer_id: 'ana', amount: 150, reason: 'goodwill' });
  expect(await books()).toEqual([250, 2400]);
  await post(`/credit-notes/${note.id}/apply`, { order_id: paid, amount: 100 });
  expect(await books()).toEqual([250, 2400]);
  const other = await post('/credit-notes', { customer_id: 'ana', amount: 70, reason: 'goodwill' });
  expect(await books()).toEqual([180, 2400]);
  await post(`/credit-notes/${other.id}/void`, { void_reason: 'Wrong customer' });
  expect(await books()).toEqual([250, 2400]);

  // 100 of it is still owed; the rest is returned as a credit note.
  await giveBack(`/orders/${paid}`, 'order_item_id', 4, { credit_action: 'account_credit' });
  expect(await books()).toEqual([50, 2400]);
  await giveBack(`/orders/${draft.id}`, 'order_item_id', 2, { credit_action: 'refund' });
  expect(await books()).toEqual([50, 2300]);

  await post(`/pos/transactions/${sale.id}/void-request`, { void_reason: 'Rang up twice' });
  await shop.api.patch(`/pos/transactions/${sale.id}/void-approve`);
  expect(await books()).toEqual([-150, 2200]);
  const second = await sell(shop, shift, {
    customer_id: 'ana',
    items: [{ product_id: 'soap', quantity: 3, unit_price: 100 }],
    payments: tenders({ pm_cash: 300 }),
  });
  await giveBack(`/pos/transactions/${second.id}`, 'pos_transaction_item_id', 1);
  expect(await books()).toEqual([-150, 2400]);
});

test('whichever statement of a document fails, nothing of the document remains', async () => {
  const { write } = fullDisk(shop.db);
  const note = await write(() => post('/credit-notes', { customer_id: 'ana', amount: 50, reason: 'goodwill' }));
  const withNote = { credit_applications: [{ credit_note_id: note.id, amount: 20 }] };
  const order = await write(() => complete({ ...milk(20), ...cash(200), ...withNote }));
  const { payment } = await write(() =>
    post<{ payment: { id: string } }>(`/payments/orders/${order}/apply`, { ...cash(300), ...withNote }),
  );
  await write(() => giveBack(`/orders/${order}`, 'order_item_id', 2, { credit_action: 'refund' }));
  await write(() => giveBack(`/orders/${order}`, 'order_item_id', 12, { credit_action: 'account_credit' }));
  await write(() => post(`/payments/${payment.id}/void`, { void_reason: 'Typed twice' }));
  expect(await books()).toEqual([150, 1100]);
});
