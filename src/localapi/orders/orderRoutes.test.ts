import { afterEach, beforeEach, expect, test, vi } from 'vitest';

import { insertRow } from '@/devicedb/rows';
import type { OrderInvoice, SalesOrder } from '@/rules/records/SalesOrder';
import { refusal } from '@/testing/refusal';
import { addCustomer, addLot, addProduct } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';
import { addStaff } from '@/testing/staff';

let shop: Shop;
beforeEach(async () => {
  shop = await openShop({ at: '2026-03-02T01:00:00.000Z' });
  await addCustomer(shop.db, 'ana', { name: 'Ana Cruz', price_level_id: 'pl_wholesale' });
  await addCustomer(shop.db, 'nena', { name: 'Niña', type: 'company' });
  await addProduct(shop.db, 'milk', { onHand: 30, track_batches: 1 });
  await addLot(shop.db, 'late', 'milk', 20, { expiry_date: '2026-05-01' });
  await addLot(shop.db, 'soon', 'milk', 10, { expiry_date: '2026-03-10' });
});
afterEach(() => shop.close());

async function order(body: object = {}, path = '/orders/complete'): Promise<string> {
  const items = [{ product_id: 'milk', quantity: 1, unit_price: 600 }];
  const { data } = await shop.api.post<{ id: string; order?: { id: string } }>(path, {
    customer_id: 'ana',
    items,
    ...body,
  });
  return data.order?.id ?? data.id;
}

const voidIt = (id: string, reason = 'Wrong goods') => shop.api.post(`/orders/${id}/void`, { void_reason: reason });

async function list(params: object = {}) {
  return (await shop.api.get<{ data: SalesOrder[]; total: number }>('/orders', { params })).data;
}

async function numbers(params: object) {
  return (await list(params)).data.map(({ order_no: no }) => Number(no?.slice(3)));
}

function addReturn(orderId: string, status: string, id = status) {
  const record = { order_id: orderId, customer_id: 'ana', reason: 'damaged', credit_action: 'none', amount: 0 };
  return insertRow(shop.db, 'order_returns', { id, ...record, status, created_at: '2026-03-02' });
}

test('a void returns goods, debt and points, and stays in the books', async () => {
  const id = await order({ items: [{ product_id: 'milk', quantity: 12, unit_price: 600 }] });
  await expect(voidIt(id, ' ')).rejects.toMatchObject(refusal('Give a reason for voiding this order.', 'void_reason'));
  expect((await voidIt(id)).data).toEqual({ message: 'Order voided.' });
  const { data } = await shop.api.get<unknown>(`/orders/${id}`);
  expect(data).toMatchObject({
    status: 'cancelled',
    void_reason: 'Wrong goods',
    voided_at: '2026-03-02T01:00:00.000Z',
    amount_due: 0,
    payment_status: 'unpaid',
    settlement: { status: 'void', total: 7200, amount_due: 0 },
  });
  expect(await shop.db.all('SELECT id, qty_remaining AS qty FROM product_batches ORDER BY id')).toEqual([
    { id: 'late', qty: 20 },
    { id: 'soon', qty: 10 },
  ]);
  expect(await shop.db.all("SELECT current_balance FROM customers WHERE id = 'ana'")).toEqual([{ current_balance: 0 }]);
  expect(await shop.db.all('SELECT balance FROM loyalty_accounts')).toEqual([{ balance: 0 }]);
  await expect(voidIt(id)).rejects.toMatchObject(refusal('Already void.'));
  await expect(shop.api.delete(`/orders/${id}`)).rejects.toMatchObject(
    refusal('This order was posted to the customer’s account and can’t be deleted.'),
  );
});

test('drafts, paid orders and orders with returns can’t be voided', async () => {
  await expect(voidIt(await order({}, '/orders'))).rejects.toMatchObject(
    refusal('This order is still a draft — delete it instead.'),
  );
  const paid = await order({ payment_method_id: 'pm_cash', amount: 0.01 });
  await expect(voidIt(paid)).rejects.toMatchObject(refusal('Void or reverse its payments and credits first.'));
  const returned = await order();
  await addReturn(returned, 'rejected');
  await addReturn(returned, 'completed');
  await expect(voidIt(returned)).rejects.toMatchObject(refusal('This order has returns and can’t be voided.'));
  await addReturn(returned, 'pending');
  await expect(voidIt(returned)).rejects.toMatchObject(refusal('Review the pending return on this order first.'));
  await expect(voidIt('gone')).rejects.toMatchObject(refusal('Order not found.'));
});

test('only orders that were never sold can be deleted, and their goods can be sold again', async () => {
  const sold = await order();
  await expect(shop.api.delete(`/orders/${sold}`)).rejects.toMatchObject(
    refusal('Only draft or cancelled orders can be deleted.'),
  );
  const draft = await order({ items: [{ product_id: 'milk', quantity: 29, unit_price: 1 }] }, '/orders');
  shop.at('2026-03-02T02:00:00.000Z');
  expect((await shop.api.delete(`/orders/${draft}`)).data).toEqual({ message: 'Order deleted.' });
  const { data } = await shop.api.get<unknown>('/pos/products/sync', { params: { since: '2026-03-02T02:00:00Z' } });
  expect(data).toMatchObject({ data: [{ id: 'milk', total_stock: 29 }] });
  expect(await shop.db.all('SELECT order_id FROM order_items')).toEqual([{ order_id: sold }]);
});

test('orders are found by state, customer, day, number and name, the newest first', async () => {
  await order({ order_date: '2026-02-27' });
  await order({ customer_id: 'nena', order_date: '2026-02-28T15:59:00Z' });
  await order({ customer_id: 'nena', order_date: '2026-02-28T16:00:00Z' }, '/orders');
  await order();
  for (const [params, found] of [
    [{}, [4, 3, 2, 1]],
    [{ status: 'pending' }, [3]],
    [{ status: 'returned' }, []],
    [{ customer_id: 'ana' }, [4, 1]],
    [{ from: '2026-02-28', to: '2026-02-28' }, [2]],
    [{ from: 'yesterday', to: '2026-02-30' }, [4, 3, 2, 1]],
    [{ search: 'niÑa' }, [3, 2]],
    [{ search: '-000001', status: 'confirmed' }, [1]],
    [{ search: '%' }, []],
    [{ per_page: 1, page: 2 }, [3]],
  ] as const) {
    expect(await numbers(params)).toEqual(found);
  }
  const { data } = await list({ status: 'pending' });
  expect(data).toEqual([
    {
      id: expect.any(String),
      order_no: 'SO-000003',
      status: 'pending',
      return_status: 'none',
      order_date: '2026-02-28T16:00:00.000Z',
      expected_delivery_date: null,
      delivered_at: null,
      total: 600,
      amount_paid: 0,
      amount_due: 600,
      payment_status: 'unpaid',
      due_date: null,
      terms: 'net_30',
      is_overdue: false,
      customer: expect.objectContaining({ id: 'nena', company_name: 'Niña', first_name: null, addresses: [] }),
      invoice: null,
    },
  ]);
  expect((await list({ search: 'cruz' })).data[0]?.customer?.preferred_price_level).toEqual({
    id: 'pl_wholesale',
    name: 'Wholesale',
  });
});

test('a long list needs no more queries than a short one', async () => {
  await Promise.all(['ana', 'nena', 'ana'].map((customer_id) => order({ customer_id })));
  const reads = vi.spyOn(shop.db, 'all');
  const readsOf = async (params: object) => {
    reads.mockClear();
    await list(params);
    return reads.mock.calls.length;
  };
  expect(await readsOf({})).toBe(await readsOf({ per_page: 1 }));
});

test('a return shows on the order once it is done', async () => {
  const id = await order({ items: [{ product_id: 'milk', quantity: 2, unit_price: 600 }] });
  const [line] = await shop.db.all<{ id: string }>('SELECT id FROM order_items');
  for (const [returnId, status, shown] of [
    ['first', 'pending', 'none'],
    ['second', 'completed', 'partially_returned'],
    ['third', 'completed', 'fully_returned'],
  ] as const) {
    await addReturn(id, status, returnId);
    await insertRow(shop.db, 'order_return_items', {
      id: returnId,
      return_id: returnId,
      order_item_id: line?.id ?? '',
      product_id: 'milk',
      qty: 1,
      refund_amount: 0,
      item_condition: 'good',
    });
    expect((await list()).data[0]?.return_status).toBe(shown);
  }
  const { data } = await shop.api.get<unknown>(`/orders/${id}`);
  expect(data).toMatchObject({ return_status: 'fully_returned', items: [{ returned_quantity: 2 }] });
});

test('a cashier sees what a customer can pay, starting with the order that was due first', async () => {
  const paid = { payment_method_id: 'pm_cash', amount: 600 };
  await order();
  await order({ order_date: '2026-02-01', ...paid, amount: 100 });
  await order(paid);
  await order({}, '/orders');
  await voidIt(await order());
  await order({ customer_id: 'nena' });
  shop.as(await addStaff(shop.db, 'Cora', 'role_cashier'));
  const { data } = await shop.api.get<{ data: OrderInvoice[] }>('/orders/payable', { params: { customer_id: 'ana' } });
  expect(data.data).toMatchObject([
    { invoice_no: 'SO-000002', amount_due: 500, status: 'partial', customer: { id: 'ana' } },
    { invoice_no: 'SO-000001', amount_due: 600, status: 'sent' },
  ]);
  expect((await shop.api.get<unknown>('/orders/payable')).data).toEqual({ data: [] });
});

test('with VAT switched off an order shows none, but prints what was recorded', async () => {
  const id = await order({ items: [{ product_id: 'milk', quantity: 1, unit_price: 112 }] });
  await shop.db.run('UPDATE orders SET tax_amount = 1200, vatable_sales = 10000');
  const store = "UPDATE kv SET value = json_set(value, '$.vatEnabled', json('false')) WHERE key = 'store_settings'";
  await shop.db.run(store);
  const none = { tax_amount: 0, vatable_sales: 0 };
  expect((await shop.api.get<unknown>(`/orders/${id}`)).data).toMatchObject({ ...none, settlement: none });
  expect((await shop.api.get<unknown>(`/orders/${id}/document`)).data).toMatchObject({ tax_amount: 12 });
});

test.each([
  ['get', '/orders', 'orders.read'],
  ['get', '/orders/o1', 'orders.read'],
  ['get', '/orders/o1/document', 'orders.read'],
  ['get', '/orders/o1/credit-check', 'orders.read'],
  ['get', '/orders/payable', 'payments.create'],
  ['get', '/orders/payable', 'credit_notes.apply'],
  ['post', '/orders', 'orders.create'],
  ['post', '/orders/complete', 'orders.create'],
  ['put', '/orders/o1/status', 'orders.update'],
  ['post', '/orders/o1/void', 'orders.cancel'],
  ['delete', '/orders/o1', 'orders.delete'],
])('%s %s needs %s', async (method, url, permission) => {
  shop.as(await addStaff(shop.db, 'Nobody', []));
  await expect(shop.api.request({ method, url })).rejects.toMatchObject({ response: { status: 403 } });
  shop.as(await addStaff(shop.db, 'Somebody', [permission]));
  const { status } = await shop.api.request({ method, url, validateStatus: () => true });
  expect(status).not.toBe(403);
});
