import { afterEach, beforeEach, expect, test } from 'vitest';

import { insertRow } from '@/devicedb/rows';
import { listAdjustments } from '@/localapi/stock/adjustments';
import { listDisposals } from '@/localapi/stock/disposals';
import { addLot, addProduct } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';
import { addStaff } from '@/testing/staff';

const NOW = '2026-03-02T01:00:00.000Z';
const at = (minute: number) => `2026-03-01T00:0${minute}:00.000Z`;

let shop: Shop;
let clerk: { id: string };

/** One pending request of every kind, with decided ones beside them. */
beforeEach(async () => {
  shop = await openShop({ at: NOW });
  clerk = await addStaff(shop.db, 'Cora', ['inventory.approve_disposal']);
  const cora = { requested_by: clerk.id };
  const voidAsked = { void_status: 'pending', void_reason: 'Wrong price', void_requested_by: clerk.id };
  await addProduct(shop.db, 'syrup');
  await addLot(shop.db, 'L1', 'syrup', 5, { expiry_date: '2026-04-30' });
  await insertRow(shop.db, 'customers', { id: 'ana', name: 'Ana', created_at: NOW, updated_at: NOW });

  const order = {
    id: 'o1',
    order_no: 'SO-000001',
    customer_id: 'ana',
    order_date: NOW,
    subtotal: 0,
    total_amount: 0,
    created_at: NOW,
  };
  await insertRow(shop.db, 'orders', order);
  const orderReturn = { order_id: 'o1', customer_id: 'ana', credit_action: 'refund', amount: 12_550 };
  for (const status of ['pending', 'completed']) {
    const entry = { id: `return-${status}`, status, reason: 'defective', processed_by: 'gone', created_at: at(1) };
    await insertRow(shop.db, 'order_returns', { ...orderReturn, ...entry });
  }
  const line = { order_id: 'o1', product_id: 'syrup', tax_class: 'vatable', unit_price: 0, line_total: 0 };
  for (const [id, qty] of [
    ['Syrup', 2],
    ['Rice', 1.5],
  ] as const) {
    await insertRow(shop.db, 'order_items', { ...line, id, product_name: id, quantity: qty });
    const back = {
      return_id: 'return-pending',
      order_item_id: id,
      product_id: 'syrup',
      qty,
      item_condition: 'good',
      refund_amount: 0,
    };
    await insertRow(shop.db, 'order_return_items', { id, ...back });
  }
  const sale = { transaction_no: 'SI-000007', total_amount: 5000, transacted_at: at(2), created_at: at(2) };
  await insertRow(shop.db, 'pos_transactions', { id: 'sale', ...sale, ...voidAsked });
  await insertRow(shop.db, 'pos_transactions', { id: 'voided', ...sale, ...voidAsked, status: 'voided' });
  const expense = { description: 'Ice', total_amount: 300, expense_date: NOW, created_at: NOW, updated_at: NOW };
  await insertRow(shop.db, 'expenses', {
    id: 'ice',
    expense_no: 'EXP-000001',
    ...expense,
    ...voidAsked,
    void_requested_at: at(3),
  });
  const disposal = { batch_id: 'L1', product_id: 'syrup', qty: 2, reason: 'damaged', created_at: at(4) };
  await insertRow(shop.db, 'batch_disposals', { id: 'disposal', ...disposal, ...cora });
  const adjustment = { product_id: 'syrup', delta: 3, reason: 'count_correction', created_at: at(5), ...cora };
  await insertRow(shop.db, 'stock_adjustments', { id: 'found', adjustment_no: 'ADJ-000001', ...adjustment });
  const loss = { ...adjustment, delta: -2.5, batch_id: 'L1', reason: 'lost', note: 'spilt', created_at: at(6) };
  await insertRow(shop.db, 'stock_adjustments', { id: 'spilt', adjustment_no: 'ADJ-000002', ...loss });
});
afterEach(() => shop.close());

async function approvals(params = {}) {
  return (await shop.api.get<{ data: Record<string, unknown>[] }>('/approvals', { params })).data;
}

test('requests of every kind wait in one queue, oldest first', async () => {
  const { data } = await approvals();
  const shown = data.map((row) => [row.type_label, row.reference_no, row.description, row.detail, row.amount]);
  expect(shown).toEqual([
    ['Order return', null, 'Order return', 'defective · SO-000001 · 2 × Syrup, 1.5 × Rice', 125.5],
    ['POS void', 'SI-000007', 'Void sale SI-000007', 'Wrong price', 50],
    ['Expense void', 'EXP-000001', 'Ice', 'Wrong price', 3],
    ['Batch disposal', 'L1', 'syrup: dispose 2', 'damaged · exp 2026-04-30', null],
    ['Stock adjustment', 'ADJ-000001', 'syrup: +3', 'count correction', null],
    ['Stock adjustment', 'ADJ-000002', 'syrup: -2.5', 'lost · lot L1 · spilt', null],
  ]);
  expect(data.map((row) => [row.approve_url, row.reject_url])).toEqual([
    ['/orders/o1/returns/return-pending/approve', '/orders/o1/returns/return-pending/reject'],
    ['/pos/transactions/sale/void-approve', '/pos/transactions/sale/void-reject'],
    ['/expenses/ice/void-approve', '/expenses/ice/void-reject'],
    ['/inventory/batches/L1/disposals/disposal/approve', '/inventory/batches/L1/disposals/disposal/decline'],
    ['/inventory/adjustments/found/approve', '/inventory/adjustments/found/reject'],
    ['/inventory/adjustments/spilt/approve', '/inventory/adjustments/spilt/reject'],
  ]);
  expect(data.map((row) => row.requested_by)).toEqual([null, 'Cora', 'Cora', 'Cora', 'Cora', 'Cora']);
});

test('everyone sees the queue, and which requests they may decide', async () => {
  shop.as(clerk);
  expect((await approvals()).data.filter((row) => row.can_review).map((row) => row.id)).toEqual(['disposal']);
  expect(await approvals({ type: 'stock_adjustment', per_page: 1, page: 2 })).toMatchObject({
    total: 2,
    data: [{ id: 'spilt', type: 'stock_adjustment', status: 'pending', requested_at: at(6), can_review: false }],
  });
  expect((await shop.api.get<unknown>('/approvals/counts')).data).toEqual({
    total: 6,
    stock_adjustments: 2,
    disposals: 1,
    pos_voids: 1,
    purchase_orders: 0,
    expenses: 0,
    expense_voids: 1,
    order_returns: 1,
  });
  shop.as(null);
  await expect(approvals()).rejects.toMatchObject({ response: { status: 401 } });
});

test.each([
  [{}, ['spilt', 'found'], ['disposal']],
  [{ limit: 1 }, ['spilt'], ['disposal']],
  [{ status: 'pending' }, ['spilt', 'found'], []],
  [{ status: 'declined' }, [], ['disposal']],
])('the requests with %j are listed, newest first', async (filter, adjustments, disposals) => {
  await shop.api.patch('/inventory/batches/L1/disposals/disposal/decline');
  expect((await listAdjustments(shop.db, filter)).map(({ id }) => id)).toEqual(adjustments);
  expect((await listDisposals(shop.db, filter)).map(({ id }) => id)).toEqual(disposals);
});
