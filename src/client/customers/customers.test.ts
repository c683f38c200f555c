/*
 * Plays through a customer's account against a test shop and checks that pages reading it by
 * different routes agree. Orders, credit notes, payments and a void change one balance, and each
 * step relies on the amounts left by the step before it. The table tests at the end feed replies
 * straight to the mappers, to fix what happens with missing or oddly typed fields.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';

import { fetchCustomerDistribution } from '@/client/inventory/distribution';
import { setActiveMode } from '@/rules/activeMode';
import { CASH } from '@/testing/cash';
import { addCustomer, addProduct } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';
import { addStaff } from '@/testing/staff';

import {
  adjustCredit,
  fetchArStatement,
  fetchCredit,
  fetchCreditLogs,
  fetchInvoiceStatement,
  setCreditHold,
} from './credit';
import { applyCreditNote, fetchApplicableCredits, fetchCustomerCreditNotes, issueCreditNote } from './creditNotes';
import { fetchCustomerDetail, fetchCustomers, mapCustomerDetail } from './customers';
import { adjustLoyalty, fetchLoyalty, fetchLoyaltyTx } from './loyalty';
import { fetchPaymentAck, mapPaymentAck } from './paymentAck';
import {
  fetchCollectionForPayment,
  fetchCollectionPage,
  fetchCollections,
  fetchPayableInvoices,
  mapCollection,
  recordPayment,
  voidPayment,
} from './payments';

let shop: Shop;
beforeEach(async () => {
  setActiveMode('offline');
  shop = await openShop();
  // The slash in the id would break any path that is built without encoding it. The limit is far
  // above the 500 ordered in the longest test.
  await addCustomer(shop.db, 'ana/cruz', {
    name: 'Ana Cruz',
    customer_no: 'C-1',
    mobile: '0917',
    credit_limit: 100_000,
  });
  await addProduct(shop.db, 'soap', { onHand: 100, tax_class: 'vat_exempt' });
});
afterEach(async () => {
  // The mode is set outside the shop, so closing the shop wouldn't reset it for later tests.
  setActiveMode(null);
  await shop.close();
});

/**
 * One piece priced at the total, so the customer owes exactly that amount. No payment goes along,
 * which leaves the order open on the account.
 */
async function order(total: number): Promise<string> {
  const items = [{ product_id: 'soap', quantity: 1, unit_price: total }];
  return (await shop.api.post('/orders/complete', { customer_id: 'ana/cruz', items })).data.order.id;
}

/**
 * Each payment puts its own amount over the 0.
 */
const TENDER = { ...CASH, amount: 0, notes: ' ', signature: 'M1 1L2 2' };
const EVERYTHING = { checks: false, search: '', from: '', to: '', page: 1 };

/**
 * Reads the same balance by five routes. Callers put the result in a Set, so one route that
 * differs, or finds no customer, adds a second member and fails the test. The search in lower case
 * also has to find 'C-1'.
 */
async function balances(): Promise<(number | undefined)[]> {
  return [
    (await fetchCustomers(1, 'c-1')).rows[0]?.balance,
    (await fetchCustomerDetail('ana/cruz')).balance,
    (await fetchCredit('ana/cruz')).balance,
    (await fetchInvoiceStatement('ana/cruz')).balance,
    (await fetchArStatement('ana/cruz')).closing,
  ];
}

test('a credit note can expire, and an adjustment can have notes beside its reason', async () => {
  await issueCreditNote(
    { customerId: 'ana/cruz', amount: 50, reason: 'goodwill', notes: '', expiryDate: '2030-01-31' },
    'note',
  );
  expect((await fetchCustomerCreditNotes('ana/cruz')).notes).toMatchObject([{ expiryDate: '2030-01-31' }]);
  // Both texts are trimmed and joined by a dash into one description.
  await adjustCredit('ana/cruz', 20, 'Old debt ', 'debt', ' from the notebook ');
  expect((await fetchArStatement('ana/cruz')).entries).toContainEqual(
    expect.objectContaining({ debit: 20, description: 'Old debt — from the notebook' }),
  );
});

test('an account looks the same wherever it is shown, through notes, payments and a void', async () => {
  const [first, second] = [await order(300), await order(200)];
  await issueCreditNote({ customerId: 'ana/cruz', amount: 50, reason: 'goodwill', notes: ' ' }, 'note');
  const [note] = await fetchApplicableCredits(first);
  expect(note).toMatchObject({ no: 'CN-000001', reason: 'goodwill', remaining: 50, usable: true });
  // Issuing the note already took the balance from 500 to 450, so using 20 of it lowers what the
  // second order owes, to 180, but not the balance. 30 of the note remain.
  await applyCreditNote(note?.id ?? '', second, 20, 'use');
  const { notes, available } = await fetchCustomerCreditNotes('ana/cruz');
  expect([notes.map(({ status, remaining }) => [status, remaining]), available]).toEqual([
    [['partially_applied', 30]],
    30,
  ]);

  const credits = [{ creditNoteId: note?.id ?? '', amount: 30 }];
  // 70 in cash and the last 30 of the note bring the first order from 300 to 200. Only the cash
  // lowers the balance, from 450 to 380; the 100 tendered is not the amount paid.
  const applied = await recordPayment({ ...TENDER, amount: 70, cashTendered: 100, invoiceId: first, credits }, 'a');
  expect(applied).toEqual({ ids: [expect.any(String)], paymentNo: 'PAY-000001' });
  expect((await fetchPayableInvoices('ana/cruz')).map(({ id, amountDue }) => [id, amountDue])).toEqual([
    [first, 200],
    [second, 180],
  ]);
  // The orders are paid in the sequence given: 180 settles the second, and the remaining 70 brings
  // the first from 200 to 130.
  const both = { ...TENDER, amount: 250, customerId: 'ana/cruz', invoiceIds: [second, first] };
  const { ids } = await recordPayment(both, 'b');
  // The same key must not take the money twice: the ids are those of the first call, but there is
  // no payment number.
  expect(await recordPayment(both, 'b')).toEqual({ ids, paymentNo: null });
  // A collector who may not look at payments is told all the same that it was recorded.
  shop.as(await addStaff(shop.db, 'Ben', ['payments.create']));
  expect(await recordPayment(both, 'b', true)).toEqual({ ids, paymentNo: null, taken: null });
  // The reads and the void below need more than Ben's one permission.
  shop.as('owner');

  const [paid] = ids;
  expect(await fetchCollectionForPayment(paid ?? '')).toMatchObject({
    customer: 'Ana Cruz',
    no: 'PAY-000002',
    paymentIds: ids,
    method: 'Cash',
    total: 250,
    appliedTotal: 250,
    invoiceLabel: '2 orders',
    signature: 'M1 1L2 2',
    voided: false,
  });
  // Counted in centavos, unlike the other pages, so 250 pesos appear as 25,000.
  expect(await fetchPaymentAck(ids)).toMatchObject({
    receipt: { number: 'PAY-000002', amount: 25_000, cashAmount: 25_000 },
    account: { balanceBefore: 38_000, balanceAfter: 13_000 },
    allocations: [{ amountApplied: 18_000 }, { amountApplied: 7_000, balanceAfter: 13_000 }],
    openInvoices: [{ balance: 13_000 }],
  });
  expect(new Set(await balances())).toEqual(new Set([130]));
  expect((await fetchCollections('ana/cruz', 1)).total).toBe(2);
  // Gives back the whole 250 across both orders, so the balance returns from 130 to 380.
  await voidPayment(paid ?? '', ' Bounced ');
  expect(new Set(await balances())).toEqual(new Set([380]));
  expect((await fetchCollectionPage(EVERYTHING)).rows.map(({ no }) => no)).toEqual(['PAY-000001']);
  // Both payments were in cash, so a list of checks only is empty.
  expect((await fetchCollectionPage({ ...EVERYTHING, checks: true })).total).toBe(0);
  // Newest first, each with the balance after it. Using the note has no entry of its own, because
  // the note counted when it was issued.
  expect((await fetchCredit('ana/cruz')).recent.map(({ type, balance }) => [type, balance])).toEqual([
    ['reversal', 380],
    ['payment', 130],
    ['payment', 380],
    ['credit_note', 450],
    ['charge', 500],
    ['charge', 300],
  ]);
});

test('a hold, points and goods that went out stand on the customer’s pages', async () => {
  // The order comes first, since a customer on hold can't order.
  await order(100);
  await setCreditHold('ana/cruz', true, ' Late ');
  expect(await fetchCreditLogs('ana/cruz')).toMatchObject([
    { field: 'credit_hold', old: 'off', next: 'on', reason: 'Late', by: 'Owner' },
  ]);
  expect(await fetchCustomerDetail('ana/cruz')).toMatchObject({ status: 'on_hold', creditHold: true, phone: '0917' });
  await adjustLoyalty('ana/cruz', 600, 'Raffle', 'raffle');
  // 600 points are worth 6 pesos, so 100 points make one peso. At a rate of 0.002, it takes 500
  // pesos of spending to earn one point.
  expect(await fetchLoyalty('ana/cruz')).toMatchObject({ balance: 600, peso: 6, canRedeem: true, earnRate: 0.002 });
  expect(await fetchLoyaltyTx('ana/cruz')).toMatchObject([{ type: 'adjust', points: 600, by: 'Owner' }]);
  expect((await fetchCustomerDistribution('ana/cruz', 1)).rows).toMatchObject([
    { product: 'soap', qty: 1, channel: 'order', customerId: 'ana/cruz', recalled: false },
  ]);
});

// A missing credit figure stays null while a sent 0 stays 0, and blocked outranks active in the
// status. A blank company name gives way to the person's, a hold sent as '1' counts, and a record
// may come wrapped in data.
test.each([
  [{ is_blocked: 1 }, { status: 'blocked', isActive: true, aging: null, availableCredit: null, name: 'Customer' }],
  [
    { is_active: 0, company_name: ' ', first_name: 'Ana' },
    { status: 'inactive', name: 'Ana' },
  ],
  [{ data: { available_credit: 0, credit_hold: '1' } }, { availableCredit: 0, creditHold: true, status: 'active' }],
  [
    { addresses: [{ city: 'Cebu', postal_code: '6000', is_default: 1 }] },
    { addresses: [{ type: 'Address', isDefault: true, lines: ['Cebu, 6000'] }] },
  ],
])('a customer sent as %j', (reply, customer) => {
  expect(mapCustomerDetail(reply)).toMatchObject(customer);
});

// Without a collection number, the first allocation's payment number serves as both number and id.
// An invoice count of 0 gives way to the two allocations, and a lone order is shown by its number
// if that is known. An account number is enough to mark a check.
test.each([
  [
    { payment_ids: ['p1'], collection_no: 'PAY-1' },
    { id: 'PAY-1', no: 'PAY-1', paymentIds: ['p1'], invoiceLabel: '—', total: 0, customer: null },
  ],
  [
    { invoice_count: 0, check_total: 9, allocations: [{ payment_id: 7, payment_no: 'P7' }, { payment_id: 8 }] },
    { id: 'P7', no: 'P7', paymentIds: ['7', '8'], invoiceLabel: '2 orders', total: 9, appliedTotal: 9 },
  ],
  [
    { allocations: [{ invoice_no: 'SO-1' }], account_number: '12' },
    { invoiceLabel: 'SO-1', hasCheck: true },
  ],
  [
    { invoice_count: 1, status: 'void' },
    { invoiceLabel: '1 order', voided: true },
  ],
])('a payment sent as %j', (reply, collection) => {
  expect(mapCollection(reply)).toMatchObject(collection);
});

test('an acknowledgement counts in centavos, with no cash where the reply says none', () => {
  // 0.125 pesos are 12.5 centavos, which round up to 13. A reply that leaves out the cash amount
  // counts as all cash.
  expect(mapPaymentAck({ receipt: { amount: 0.125 } }).receipt).toMatchObject({ amount: 13, cashAmount: 13 });
  // An explicit null differs from a missing field: it means that no cash was paid.
  expect(mapPaymentAck({ receipt: { amount: 5, cash_amount: null } }).receipt.cashAmount).toBe(0);
});
