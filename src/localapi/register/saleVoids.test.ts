import { afterEach, beforeEach, expect, test } from 'vitest';

import { insertRow } from '@/devicedb/rows';
import { refusal } from '@/testing/refusal';
import { openShift, sell, tenders } from '@/testing/register';
import { addLot, addProduct } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';
import { addStaff } from '@/testing/staff';

const NOW = '2026-03-02T01:00:00.000Z';

let shop: Shop;
let cora: { id: string };
let max: { id: string };
/** Twelve pieces from two lots and a delivery for 150, of which 100 are on Ana's account, sold by the owner. */
let sale: string;
beforeEach(async () => {
  shop = await openShop({ at: NOW });
  cora = await addStaff(shop.db, 'Cora Cruz', 'role_cashier', '2222');
  max = await addStaff(shop.db, 'Max', 'role_manager', '5555');
  await insertRow(shop.db, 'customers', { id: 'ana', name: 'Ana', created_at: NOW, updated_at: NOW });
  await insertRow(shop.db, 'payment_methods', { id: 'account', name: 'On account', type: 'account' });
  await shop.api.put('/loyalty/config', { earn_rate: 0.1 });
  await addProduct(shop.db, 'milk', { onHand: 30, selling_price: 1000, track_batches: 1 });
  await addLot(shop.db, 'late', 'milk', 20, { expiry_date: '2026-05-01' });
  await addLot(shop.db, 'soon', 'milk', 10, { expiry_date: '2026-04-01' });
  await addProduct(shop.db, 'delivery', { selling_price: 3000, is_trackable: 0 });
  const items = [
    { product_id: 'milk', quantity: 12, unit_price: 10 },
    { product_id: 'delivery', quantity: 1, unit_price: 30 },
  ];
  const payments = tenders({ account: 100, pm_cash: 50 });
  ({ id: sale } = await sell(shop, await openShift(shop), { customer_id: 'ana', items, payments }));
});
afterEach(() => shop.close());

async function ask(step: string, body: object = {}, headers = {}) {
  const { data } = await shop.api.post<{ data: object; message: string }>(`/pos/transactions/${sale}/${step}`, body, {
    headers,
  });
  return data;
}

const requestVoid = () => ask('void-request', { void_reason: ' Wrong customer ' });

const coded = (status: number, message: string, error_code: string) => ({
  response: { status, data: { message, error_code } },
});

async function addReturn() {
  const refund = { refund_method: 'cash', refund_amount: 0, reason: 'damaged', created_at: NOW };
  await insertRow(shop.db, 'pos_returns', { id: 'r1', sale_id: sale, ...refund });
}

test('a void with a manager’s PIN returns the goods, the charge and the points', async () => {
  shop.as(cora);
  expect(await requestVoid()).toMatchObject({
    message: 'Void request submitted. Awaiting manager authorization.',
    data: {
      status: 'completed',
      void_status: 'pending',
      void_reason: 'Wrong customer',
      void_requested_by: cora.id,
      void_requested_at: NOW,
    },
  });
  shop.at('2026-03-02T02:00:00.000Z');
  expect(await ask('void-authorize-pin', { pin: '5555' })).toMatchObject({
    message: 'Transaction voided. Authorized by Max.',
    data: {
      status: 'voided',
      void_status: 'approved',
      void_reason: 'Wrong customer',
      voided_by: max.id,
      voided_at: '2026-03-02T02:00:00.000Z',
      void_authorized_by: { id: max.id, first_name: 'Max', last_name: '' },
      void_authorized_at: '2026-03-02T02:00:00.000Z',
    },
  });

  const lots = await shop.db.all('SELECT id, qty_remaining FROM product_batches ORDER BY id');
  expect(lots).toEqual([
    { id: 'late', qty_remaining: 20 },
    { id: 'soon', qty_remaining: 10 },
  ]);
  const returned = await shop.db.all(
    "SELECT qty, batch_id, note FROM inventory_transactions WHERE type = 'sale_return' AND reference_type = 'pos_void'",
  );
  expect(returned).toEqual([
    { qty: 10, batch_id: 'soon', note: 'Void SI-000001' },
    { qty: 2, batch_id: 'late', note: 'Void SI-000001' },
  ]);
  const ledger = await shop.db.all(
    'SELECT entry_type, debit, credit, running_balance, reference_type FROM customer_ar_ledger ORDER BY entry_no',
  );
  expect(ledger).toEqual([
    { entry_type: 'charge', debit: 10_000, credit: 0, running_balance: 10_000, reference_type: 'pos_transaction' },
    { entry_type: 'reversal', debit: 0, credit: 10_000, running_balance: 0, reference_type: 'pos_void' },
  ]);
  shop.as('owner');
  const { data: points } = await shop.api.get<unknown>('/loyalty/customers/ana');
  expect(points).toMatchObject({ loyalty: { balance: 0, total_earned: 0 } });
});

test('two approvals at once void one sale once', async () => {
  await requestVoid();
  const outcomes = await Promise.allSettled([ask('void-approve'), ask('void-approve')]);
  expect(outcomes.map(({ status }) => status)).toEqual(['fulfilled', 'rejected']);
  expect(await shop.db.all("SELECT qty_on_hand FROM inventory WHERE product_id = 'milk'")).toEqual([
    { qty_on_hand: 30 },
  ]);
});

test('a request is refused for the first thing that is wrong', async () => {
  const tooShort = 'The void reason must be at least 5 characters.';
  const tooLong = 'The void reason must not be greater than 500 characters.';
  await expect(ask('void-request', { void_reason: ' four ' })).rejects.toMatchObject(refusal(tooShort, 'void_reason'));
  await expect(ask('void-request', { void_reason: 'x'.repeat(501) })).rejects.toMatchObject(
    refusal(tooLong, 'void_reason'),
  );
  await addReturn();
  await expect(ask('void-request')).rejects.toMatchObject(
    coded(422, 'This transaction has a return and can no longer be voided.', 'POS_TXN_HAS_RETURN'),
  );
  await shop.db.run('DELETE FROM pos_returns');
  await requestVoid();
  await expect(ask('void-request')).rejects.toMatchObject(
    coded(422, 'A void request is already pending for this transaction.', 'VOID_ALREADY_PENDING'),
  );
  await ask('void-approve');
  await expect(ask('void-request')).rejects.toMatchObject(refusal('Transaction is already voided.'));
});

test.each([
  ['void-authorize-pin', 'This transaction does not have a pending void request.'],
  ['void-approve', 'No pending void request found for this transaction.'],
  ['void-reject', 'No pending void request found.'],
])('%s needs a request, and a sale', async (step, message) => {
  await expect(ask(step)).rejects.toMatchObject(refusal(message));
  sale = 'none';
  await expect(ask(step)).rejects.toMatchObject({
    response: { status: 404, data: { message: 'Transaction not found.' } },
  });
});

test('nobody can decide alone, except the owner in the approvals inbox', async () => {
  await requestVoid();
  const wrongPin = 'Invalid PIN. Ask a manager or administrator to enter their PIN.';
  await expect(ask('void-authorize-pin', { pin: '12' })).rejects.toMatchObject(
    refusal('The pin must be between 4 and 6 digits.', 'pin'),
  );
  // A cashier's.
  await expect(ask('void-authorize-pin', { pin: '2222' })).rejects.toMatchObject(
    coded(403, wrongPin, 'INVALID_MANAGER_PIN'),
  );
  const ownPin = 'You cannot authorize your own void request.';
  await expect(ask('void-authorize-pin', { pin: '1234' })).rejects.toMatchObject(
    coded(403, `${ownPin} Approve it under Approvals.`, 'SELF_AUTHORIZATION_NOT_ALLOWED'),
  );
  await ask('void-reject', { rejection_reason: 'Not yet' });

  shop.as(max);
  await requestVoid();
  await expect(ask('void-authorize-pin', { pin: '5555' })).rejects.toMatchObject(
    coded(403, ownPin, 'SELF_AUTHORIZATION_NOT_ALLOWED'),
  );
  const own = 'You cannot approve your own void request. Ask another authorized user to review it.';
  await expect(ask('void-approve')).rejects.toMatchObject(coded(403, own, 'SELF_APPROVAL_NOT_ALLOWED'));
  await ask('void-reject', { rejection_reason: 'Still not' });

  shop.as('owner');
  await requestVoid();
  expect(await ask('void-approve')).toMatchObject({
    message: 'Void approved and inventory restored.',
    data: { status: 'voided' },
  });
});

test('a rejection keeps the sale and its reasons until the next request', async () => {
  await requestVoid();
  await expect(ask('void-reject', { rejection_reason: 'no' })).rejects.toMatchObject(
    refusal('The rejection reason must be at least 5 characters.', 'rejection_reason'),
  );
  await expect(ask('void-reject', { rejection_reason: 'x'.repeat(256) })).rejects.toMatchObject(
    refusal('The rejection reason must not be greater than 255 characters.', 'rejection_reason'),
  );
  shop.as(cora);
  const rejected = await ask('void-reject', { rejection_reason: 'Goods are gone' }, { 'X-Approver-Pin': '5555' });
  const decided = { void_authorized_by: { id: max.id, first_name: 'Max', last_name: '' } };
  expect(rejected).toMatchObject({
    message: 'Void request rejected. Transaction remains active.',
    data: {
      status: 'completed',
      void_status: 'rejected',
      void_reason: 'Wrong customer | REJECTED: Goods are gone',
      ...decided,
    },
  });
  expect(await requestVoid()).toMatchObject({
    data: { void_status: 'pending', void_reason: 'Wrong customer', ...decided },
  });
});

test('a return after the request prevents the void, which can still be rejected', async () => {
  await requestVoid();
  await addReturn();
  await expect(ask('void-approve')).rejects.toMatchObject(refusal('This sale has returns, so it can’t be voided'));
  expect(await ask('void-reject', { rejection_reason: 'Returned instead' })).toMatchObject({
    data: { status: 'completed', void_status: 'rejected' },
  });
});

test('the register asks whose PIN was entered', async () => {
  shop.as(cora);
  const check = async (pin: string) => (await shop.api.post<unknown>('/pos/validate-manager-pin', { pin })).data;
  expect(await check('5555')).toEqual({ valid: true, manager_name: 'Max', manager_id: max.id, role: 'Manager' });
  await expect(check('2222')).rejects.toMatchObject(coded(403, 'Invalid PIN.', 'INVALID_MANAGER_PIN'));
});

test('people without the permission can’t void', async () => {
  shop.as(await addStaff(shop.db, 'Ben', ['pos.transactions.read']));
  for (const step of ['void-request', 'void-authorize-pin', 'void-approve', 'void-reject']) {
    await expect(ask(step)).rejects.toMatchObject({ response: { status: 403 } });
  }
});
