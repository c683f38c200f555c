import { afterEach, beforeEach, expect, test } from 'vitest';

import { insertRow } from '@/devicedb/rows';
import type { PosTransaction } from '@/rules/records/PosTransaction';
import type { ReturnableLine, ReturnHistory, ReturnOutcome, SaleReturn } from '@/rules/records/ReturnRecord';
import { refusal } from '@/testing/refusal';
import { openShift, sell, tenders } from '@/testing/register';
import { addCustomer, addLot, addProduct } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';
import { addStaff } from '@/testing/staff';

import { createPosReturn } from './saleReturns';

let shop: Shop;
let shift: string;
beforeEach(async () => {
  shop = await openShop({ at: '2026-03-02T01:00:00.000Z' });
  await addProduct(shop.db, 'milk', { onHand: 30, selling_price: 4000, track_batches: 1 });
  await addLot(shop.db, 'late', 'milk', 20, { expiry_date: '2026-05-01' });
  await addLot(shop.db, 'soon', 'milk', 10, { expiry_date: '2026-04-01' });
  await addProduct(shop.db, 'delivery', { selling_price: 3000, is_trackable: 0 });
  shift = await openShift(shop, 1000);
});
afterEach(() => shop.close());

function sellMilk(quantity: number, discount = 0): Promise<PosTransaction> {
  const items = [{ product_id: 'milk', quantity, unit_price: 40, discount_amount: discount }];
  return sell(shop, shift, { items, payments: tenders({ pm_cash: quantity * 40 }) });
}

async function giveBack(sale: PosTransaction, items: unknown[], body: object = {}, headers = {}) {
  const { data, status } = await shop.api.post<{ data: ReturnOutcome }>(
    `/pos/transactions/${sale.id}/returns`,
    { reason: 'customer_changed_mind', items, ...body },
    { headers },
  );
  expect(status).toBe(201);
  return data.data;
}

function back(sale: PosTransaction, quantity: unknown, condition = 'good', line = 0) {
  return {
    pos_transaction_item_id: sale.items?.[line]?.id,
    quantity_returned: quantity,
    condition,
    is_restockable: true,
  };
}

async function returnable({ id }: PosTransaction) {
  return (await shop.api.get<{ data: ReturnableLine[] }>(`/pos/transactions/${id}/returnable-items`)).data.data;
}

const table = (sql: string) => shop.db.all(sql);

const books = () =>
  Promise.all([
    table('SELECT * FROM pos_returns'),
    table('SELECT * FROM pos_return_items'),
    table('SELECT * FROM inventory_transactions'),
  ]);

test.each([
  [3, 20, [1, 1, 1], [33.33, 33.33, 33.34]],
  [3, 20, [3], [100]],
  [2, 69.99, [1, 1], [5.01, 5]],
  [2, 80, [1, 1], [0, 0]],
])('%d with a discount of %d, returned as %j, refunds %j', async (quantity, discount, parts, refunds) => {
  const sale = await sellMilk(quantity, discount);
  for (const [index, part] of parts.entries()) {
    expect((await giveBack(sale, [back(sale, part)])).total_return_value).toBe(refunds[index]);
  }
  expect(await returnable(sale)).toMatchObject([
    { returnable_quantity: 0, line_total: sale.total_amount, refunded_amount: sale.total_amount },
  ]);
});

test('goods return to their lots if they can be sold again, and the money comes from the drawer', async () => {
  const items = [
    { product_id: 'milk', quantity: 12, unit_price: 40 },
    { product_id: 'delivery', quantity: 1, unit_price: 30 },
  ];
  const sale = await sell(shop, shift, { items, payments: tenders({ pm_cash: 510 }) });
  shop.at('2026-03-02T02:00:00.000Z');
  await giveBack(sale, [back(sale, 3), back(sale, 1, 'expired'), back(sale, 1, 'good', 1)], { notes: ' Torn ' });
  shop.at('2026-03-02T03:00:00.000Z');
  const last = await giveBack(sale, [back(sale, 8)], { reason: 'damaged', credit_action: 'credit_note' });
  expect(last).toEqual({
    id: expect.any(String),
    return_no: 'RET-000002',
    approval_status: 'approved',
    total_return_value: 320,
  });

  expect(await table("SELECT batch_id, qty, note FROM inventory_transactions WHERE type = 'sale_return'")).toEqual([
    { batch_id: 'soon', qty: 3, note: 'RET-000001 · SI-000001' },
    { batch_id: 'soon', qty: 7, note: 'RET-000002 · SI-000001' },
    { batch_id: 'late', qty: 1, note: 'RET-000002 · SI-000001' },
  ]);
  expect(await table('SELECT refund_method, refund_amount, note, shift_id FROM pos_returns')).toEqual([
    { refund_method: 'cash', refund_amount: 19_000, note: 'Torn', shift_id: shift },
    { refund_method: 'cash', refund_amount: 32_000, note: null, shift_id: shift },
  ]);
  const { data: summary } = await shop.api.get<unknown>(`/pos/sessions/${shift}/summary`);
  expect(summary).toMatchObject({ expected_cash: 1000, refund_count: 2, refund_amount: 510 });

  const { data: history } = await shop.api.get<ReturnHistory<SaleReturn>>(`/pos/transactions/${sale.id}/returns`);
  expect(history.summary).toEqual({ return_count: 2, total_returned_value: 510 });
  expect(history.data.map(({ return_no }) => return_no)).toEqual(['RET-000002', 'RET-000001']);
  expect(history.data[1]).toEqual({
    id: expect.any(String),
    return_no: 'RET-000001',
    approval_status: 'approved',
    total_return_value: 190,
    reason: 'customer_changed_mind',
    requested_at: '2026-03-02T02:00:00.000Z',
    created_at: '2026-03-02T02:00:00.000Z',
    items: [
      { product_name: 'milk', quantity_returned: 3 },
      { product_name: 'milk', quantity_returned: 1 },
      { product_name: 'delivery', quantity_returned: 1 },
    ],
  });
});

test('packs are returned as their contents', async () => {
  await addProduct(shop.db, 'eggs', {
    onHand: 24,
    selling_price: 1000,
    purchase_pack_unit: 'tray',
    purchase_pack_size: 12,
  });
  const items = [{ product_id: 'eggs', quantity: 2, unit_price: 120, sell_uom: 'pack' }];
  const sale = await sell(shop, shift, { items, payments: tenders({ pm_cash: 240 }) });
  await giveBack(sale, [back(sale, 1)]);
  expect(await table("SELECT qty_on_hand FROM inventory WHERE product_id = 'eggs'")).toEqual([{ qty_on_hand: 12 }]);
  expect(await returnable(sale)).toEqual([
    {
      id: sale.items?.[0]?.id,
      product_name: 'eggs',
      unit: 'tray',
      quantity: 2,
      returnable_quantity: 1,
      unit_price: 120,
      line_total: 240,
      refunded_amount: 120,
    },
  ]);
});

test('goods that were not sold, or were already returned, refund nothing and change nothing', async () => {
  const [other, sale] = [await sellMilk(1), await sellMilk(3)];
  await giveBack(sale, [back(sale, 1)]);
  const before = await books();
  const pick = 'Pick at least one item to return.';
  const condition = 'Pick the condition of the returned goods.';
  const aboveZero = 'Return quantities must be above zero.';
  for (const [items, message, field] of [
    [[back(sale, 3)], 'milk: only 2 left to return.'],
    [[back(sale, 2), back(sale, 1)], 'milk: only 0 left to return.'],
    [[back(sale, 1e300)], 'milk: only 2 left to return.'],
    [[back(sale, 1), back(other, 1)], 'One of those items isn’t on this sale.'],
    [[{ condition: 'good', quantity_returned: 1 }], 'One of those items isn’t on this sale.'],
    [[back(sale, -1)], aboveZero, 'items'],
    [[back(sale, 1e-10)], aboveZero, 'items'],
    [[back(sale, 'two')], aboveZero, 'items'],
    [[back(sale, 1, 'fine')], condition, 'items'],
    [[back(sale, 0), back(sale, 1, 'fine')], condition, 'items'],
    [['milk'], condition, 'items'],
    [[], pick, 'items'],
  ] as const) {
    await expect(giveBack(sale, [...items])).rejects.toMatchObject(refusal(message, field));
  }
  await expect(giveBack(sale, [back(sale, 0)], { reason: 'broken' })).rejects.toMatchObject(
    refusal('Pick a reason.', 'reason'),
  );
  await expect(giveBack({ ...sale, id: 'gone' }, [back(sale, 1)])).rejects.toMatchObject(refusal('Sale not found.'));
  expect(await books()).toEqual(before);
  expect((await giveBack(sale, [back(sale, 2)])).return_no).toBe('RET-000002');

  await shop.api.post(`/pos/transactions/${other.id}/void-request`, { void_reason: 'Wrong goods' });
  await shop.api.post(`/pos/transactions/${other.id}/void-approve`);
  await expect(giveBack(other, [back(other, 1)])).rejects.toMatchObject(refusal('A voided sale can’t take returns.'));
  expect(await returnable(other)).toEqual([]);
  await expect(returnable({ ...sale, id: 'gone' })).rejects.toMatchObject({
    response: { status: 404, data: { message: 'Sale not found.' } },
  });
});

test('pressing a button twice refunds once', async () => {
  const sale = await sellMilk(3);
  const press = () => giveBack(sale, [back(sale, 1)], {}, { 'Idempotency-Key': 'one' });
  const [first, second] = await Promise.all([press(), press()]);
  await giveBack(sale, [back(sale, 2)]);
  expect([second, await press()]).toEqual([first, first]);
  expect(await table('SELECT sum(refund_amount) AS paid FROM pos_returns')).toEqual([{ paid: 12_000 }]);
});

/** Three for 120, of which 80 go on the account of Ana. */
async function sellOnAccount(): Promise<PosTransaction> {
  await addCustomer(shop.db, 'ana');
  await insertRow(shop.db, 'payment_methods', { id: 'account', name: 'On account', type: 'account' });
  const items = [{ product_id: 'milk', quantity: 3, unit_price: 40 }];
  return sell(shop, shift, { customer_id: 'ana', items, payments: tenders({ pm_cash: 40, account: 80 }) });
}

type Refund = Partial<Parameters<typeof createPosReturn>[1]>;

/** A return that names how it is refunded, as no request can. */
function refund(sale: PosTransaction, quantity: number, how: Refund) {
  return createPosReturn(shop.db, {
    saleId: sale.id,
    items: [{ lineId: sale.items?.[0]?.id ?? '', quantity, condition: 'good', restock: 1 }],
    reason: 'damaged',
    note: null,
    actor: { id: 'max', permissions: ['pos.transactions.return'] },
    ...how,
  });
}

async function money() {
  const { data } = await shop.api.get<{ expected_cash: number }>(`/pos/sessions/${shift}/summary`);
  const [account] = await shop.db.all<{ balance: number; ledger: number }>(
    `SELECT current_balance / 100 AS balance, (SELECT sum(debit - credit) / 100 FROM customer_ar_ledger) AS ledger
    FROM customers`,
  );
  expect(account?.ledger).toBe(account?.balance);
  const notes = await table('SELECT remaining, expires_at, source_type, note FROM credit_notes');
  return { drawer: data.expected_cash, owed: account?.balance, notes };
}

const creditNote = (expires_at: string | null) => ({
  remaining: 4000,
  expires_at,
  source_type: 'pos_return',
  note: 'RET-000001 · SI-000001',
});
test.each<[string, Refund, object]>([
  ['from the drawer', {}, { drawer: 1000, owed: 80, notes: [] }],
  ['off the account', { refundMethod: 'account' }, { drawer: 1040, owed: 40, notes: [] }],
  ['as a credit note', { refundMethod: 'credit_note' }, { drawer: 1040, owed: 40, notes: [creditNote(null)] }],
  [
    'as a credit note of 30 days, late in the evening',
    { refundMethod: 'credit_note', creditNoteValidDays: 30, at: '2026-03-02T16:30:00.000Z' },
    { drawer: 1040, owed: 40, notes: [creditNote('2026-04-02')] },
  ],
])('40 of 120 go back %s', async (_name, how, expected) => {
  const sale = await sellOnAccount();
  const made = await refund(sale, 1, how);
  expect(made).toMatchObject({ returnNo: 'RET-000001', refundAmount: 4000 });
  expect(await money()).toEqual(expected);
  const notes = await table('SELECT id, source_id FROM credit_notes');
  expect(notes).toEqual(made.creditNoteId === null ? [] : [{ id: made.creditNoteId, source_id: made.id }]);
  expect(await table("SELECT qty FROM inventory_transactions WHERE type = 'sale_return'")).toEqual([{ qty: 1 }]);
});

test('no more comes off the account than the sale put there, and a refusal leaves nothing', async () => {
  const [sale, walkIn, free] = [await sellOnAccount(), await sellMilk(1), await sellMilk(1, 40)];
  await shop.db.run("UPDATE pos_transactions SET customer_id = 'ana' WHERE id = ?", [free.id]);
  await refund(sale, 1, { refundMethod: 'account' });
  const everything = async () => [await books(), await money(), await table('SELECT * FROM kv')];
  const before = await everything();
  const tooMuch = 'That is more than this sale put on the customer’s account — refund the rest in cash.';
  const nobody = 'Only a sale to a named customer can be refunded to their account or as a credit note.';
  const refused: [PosTransaction, number, Refund, string][] = [
    [sale, 2, { refundMethod: 'account' }, tooMuch],
    [walkIn, 1, { refundMethod: 'account' }, nobody],
    [walkIn, 1, { refundMethod: 'credit_note' }, nobody],
    [free, 1, { refundMethod: 'credit_note' }, 'Credit note amount must be above zero.'],
    [sale, 1, { actor: { id: 'ben', permissions: ['pos.transactions.read'] } }, 'You can’t process returns.'],
    [sale, -1, { reason: 'broken' }, 'Return quantities must be above zero.'],
    [sale, 1, { items: [] }, 'Pick at least one item to return.'],
    [sale, 1, { reason: 'broken' }, 'Pick a reason.'],
  ];
  for (const [from, quantity, how, message] of refused) {
    await expect(refund(from, quantity, how)).rejects.toThrow(message);
  }
  expect(await everything()).toEqual(before);
  await refund(sale, 1, { refundMethod: 'account' });
  await refund(sale, 1, { refundMethod: 'cash' });
  expect(await money()).toMatchObject({ owed: 0 });
});

test('a request always pays from the drawer, whatever it asks for', async () => {
  const sale = await sellOnAccount();
  const wishes = { refund_method: 'account', refundMethod: 'credit_note', creditNoteValidDays: 9, at: '2020-01-01' };
  await giveBack(sale, [back(sale, 1)], { ...wishes, credit_action: 'credit_note' });
  expect(await money()).toEqual({ drawer: 1000, owed: 80, notes: [] });
  expect(await table('SELECT created_at FROM pos_returns')).toEqual([{ created_at: '2026-03-02T01:00:00.000Z' }]);
});

test('returns need their permission', async () => {
  const sale = await sellMilk(1);
  shop.as(await addStaff(shop.db, 'Ana', ['pos.transactions.read']));
  await expect(giveBack(sale, [back(sale, 1)])).rejects.toMatchObject({ response: { status: 403 } });
  expect(await returnable(sale)).toHaveLength(1);
});
