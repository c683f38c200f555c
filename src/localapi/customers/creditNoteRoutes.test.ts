import { afterEach, beforeEach, expect, test } from 'vitest';

import type { CreditNoteRecord } from '@/rules/records/CreditNoteRecord';
import { refusal } from '@/testing/refusal';
import { addCustomer, addProduct } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';
import { addStaff } from '@/testing/staff';

import { listCreditNotes } from './creditNoteRecords';

let shop: Shop;
let order: string;
beforeEach(async () => {
  shop = await openShop({ at: '2026-03-02T01:00:00.000Z' });
  await addCustomer(shop.db, 'ana');
  await addCustomer(shop.db, 'ben');
  await addProduct(shop.db, 'soap', { onHand: 100 });
  const items = [{ product_id: 'soap', quantity: 1, unit_price: 600 }];
  order = (await shop.api.post('/orders/complete', { customer_id: 'ana', items })).data.order.id;
});
afterEach(() => shop.close());

async function issue(note: object = {}, key = ''): Promise<string> {
  const body = { customer_id: 'ana', amount: 500, reason: 'goodwill', ...note };
  return (await shop.api.post('/credit-notes', body, { headers: { 'Idempotency-Key': key } })).data.id;
}

const apply = (note: string, amount: unknown, orderId = order) =>
  shop.api.post(`/credit-notes/${note}/apply`, { order_id: orderId, amount });
const voidNote = (note: string, reason = 'by mistake') =>
  shop.api.post(`/credit-notes/${note}/void`, { void_reason: reason });

async function notes() {
  const { data } = await shop.api.get<{ data: CreditNoteRecord[]; summary: { total_available: number } }>(
    '/customers/ana/credit-notes',
  );
  const shown = data.data.map(({ credit_note_no, status, remaining_amount: left }) => [credit_note_no, status, left]);
  return { shown, available: data.summary.total_available };
}

async function usable(path = '/pos/customers/ana') {
  const { data } = await shop.api.get<{ data: CreditNoteRecord[] }>(`${path}/applicable-credits`);
  return data.data.map(({ credit_note_no: number }) => number);
}

/** The balance, what the ledger adds up to, what was paid on the order, and every number that was used. */
async function books() {
  return shop.db.all(
    `SELECT current_balance / 100.0 AS balance,
      (SELECT sum(debit - credit) / 100.0 FROM customer_ar_ledger WHERE customer_id = customers.id) AS ledger,
      (SELECT amount_paid / 100.0 FROM orders) AS paid,
      (SELECT group_concat(key || value) FROM kv WHERE key LIKE 'seq:%') AS numbers
    FROM customers WHERE id = 'ana'`,
  );
}

test('a note is credited once, applied in parts until nothing is left, and always shown in its current state', async () => {
  const first = await issue({ expiry_date: '2026-03-31T00:00:00Z', notes: ' sorry ' });
  expect(await books()).toMatchObject([{ balance: 100, ledger: 100, paid: 0 }]);
  const entry = "SELECT credit, note FROM customer_ar_ledger WHERE entry_type = 'credit_note'";
  expect(await shop.db.all(entry)).toEqual([{ credit: 50_000, note: 'CN-000001 · goodwill' }]);
  const second = await issue({ amount: '200' });
  expect(await usable()).toEqual(['CN-000001', 'CN-000002']);

  await apply(first, 150);
  expect(await notes()).toEqual({
    shown: [
      ['CN-000002', 'active', 200],
      ['CN-000001', 'partially_applied', 350],
    ],
    available: 550,
  });
  await expect(voidNote(first)).rejects.toMatchObject(refusal('Part of this credit note was already used.'));
  await apply(first, 350);
  await expect(apply(first, 1)).rejects.toMatchObject(refusal('This credit note is used.'));
  expect(await books()).toMatchObject([{ balance: -100, ledger: -100, paid: 500 }]);

  await voidNote(second);
  await expect(voidNote(second)).rejects.toMatchObject(refusal('Already void.'));
  expect(await notes()).toEqual({
    shown: [
      ['CN-000002', 'void', 0],
      ['CN-000001', 'applied', 0],
    ],
    available: 0,
  });
  expect(await books()).toMatchObject([{ balance: 100, ledger: 100, paid: 500 }]);
  const reasons = 'SELECT void_reason FROM credit_notes ORDER BY rowid';
  expect(await shop.db.all(reasons)).toEqual([{ void_reason: null }, { void_reason: 'by mistake' }]);
});

test('a note can be used on its last day, and voided after it', async () => {
  const note = await issue({ expiry_date: '2026-03-03' });
  shop.at('2026-03-03T15:59:00.000Z');
  expect(await usable(`/orders/${order}`)).toEqual(['CN-000001']);
  shop.at('2026-03-03T16:00:00.000Z');
  await expect(apply(note, 10)).rejects.toMatchObject(refusal('This credit note has expired.'));
  expect(await notes()).toEqual({ shown: [['CN-000001', 'expired', 500]], available: 0 });
  expect(await usable(`/orders/${order}`)).toEqual([]);
  await voidNote(note);
  expect(await books()).toMatchObject([{ balance: 600, ledger: 600 }]);
});

test('the notes of all customers are listed by status, day and number', async () => {
  await issue({ expiry_date: '2026-03-03', notes: 'sorry' });
  await issue({ customer_id: 'ben' });
  await voidNote(await issue({ amount: 7 }));
  expect((await listCreditNotes(shop.db, { today: '2026-03-04' })).at(-1)).toEqual({
    id: expect.any(String),
    cnNo: 'CN-000001',
    customerId: 'ana',
    customerName: 'ana',
    amount: 50_000,
    remaining: 50_000,
    reason: 'goodwill',
    issuedAt: '2026-03-02T01:00:00.000Z',
    expiresAt: '2026-03-03',
    status: 'active',
    expired: true,
    note: 'sorry',
  });
  for (const [filter, found] of [
    [{}, ['3', '2', '1']],
    [{ today: '2026-03-04' }, ['3', '2', '1 expired']],
    [{ status: 'active' }, ['2', '1']],
    [{ customerId: 'ana' }, ['3', '1']],
    [{ limit: 1 }, ['3']],
  ] as const) {
    const listed = await listCreditNotes(shop.db, filter);
    expect(listed.map(({ cnNo, expired }) => `${cnNo?.slice(-1)}${expired ? ' expired' : ''}`)).toEqual(found);
  }
});

test('a note that is asked for twice is one, and pays once', async () => {
  const headers = { 'Idempotency-Key': 'tap' };
  const [first, second] = await Promise.all([issue({}, 'tap'), issue({}, 'tap')]);
  expect(second).toBe(first);
  const body = { order_id: order, amount: 200 };
  await Promise.all([1, 2].map(() => shop.api.post(`/credit-notes/${first}/apply`, body, { headers })));
  expect(await books()).toMatchObject([{ balance: 100, ledger: 100, paid: 200 }]);
});

test('an invalid note is refused in words and leaves nothing behind', async () => {
  const note = await issue();
  const others = await issue({ customer_id: 'ben' });
  const before = await books();
  const amountRefusal = refusal('Enter an amount above zero.', 'amount');
  const dateRefusal = refusal('The expiry date is not a valid date.', 'expiry_date');
  for (const [request, refused] of [
    [() => issue({ customer_id: 'gone' }), refusal('Pick a customer.', 'customer_id')],
    [() => issue({ amount: 0 }), amountRefusal],
    [() => issue({ amount: '5OO' }), refusal('The amount must be a number.', 'amount')],
    [() => issue({ amount: 1e15 }), refusal('The amount is too large.', 'amount')],
    // The amount alone could be stored, but not the balance together with the note before it.
    [() => issue({ customer_id: 'ben', amount: 90_071_992_547_409 }), refusal('The amount is too large.', 'amount')],
    [() => issue({ reason: ' ' }), refusal('Pick a reason.', 'reason')],
    [() => issue({ expiry_date: '12/31/2025' }), dateRefusal],
    [() => issue({ expiry_date: '2026-02-30' }), dateRefusal],
    [() => apply('gone', 1), refusal('Credit note not found.')],
    [() => apply(note, 1, 'gone'), refusal('Order not found.')],
    [() => apply(others, 1000), refusal('That credit note belongs to a different customer.')],
    [() => apply(note, 0), refusal('Enter an amount above zero.')],
    [() => apply(note, 500.01), refusal('That is more than the credit note has left.')],
    [() => voidNote(note, ' '), refusal('Give a reason for voiding this credit note.', 'void_reason')],
    [() => voidNote('gone'), refusal('Credit note not found.')],
  ] as const) {
    await expect(request()).rejects.toMatchObject(refused);
  }
  await expect(shop.api.get('/orders/gone/applicable-credits')).rejects.toMatchObject({ response: { status: 404 } });
  shop.as(await addStaff(shop.db, 'Cleo', 'role_cashier'));
  for (const request of [issue, usable, notes, () => apply(note, 1), () => voidNote(note)]) {
    await expect(request()).rejects.toMatchObject({ response: { status: 403 } });
  }
  expect(await books()).toEqual(before);
});
