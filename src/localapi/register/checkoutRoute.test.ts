/*
 * Sells through the API of a freshly opened shop and checks both the replies and the stored rows.
 * Each test starts from the same customer, products, lots and open shift, and changes only what it
 * is about, mostly through sellSoap. Requests and replies hold amounts in whole currency with
 * decimals, while the tables hold centavos, so a selling_price of 12,000 is sent as 120. The tests
 * cover the arithmetic of a sale, the order of its refusals, stock, repeated keys, offline times
 * and approvers.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';

import { insertRow, saveRow } from '@/devicedb/rows';
import type { PosTransaction } from '@/rules/records/PosTransaction';
import { refusal } from '@/testing/refusal';
import { closeShift, openShift, sell, tenders } from '@/testing/register';
import { addDraft, addLot, addProduct } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';
import { addStaff } from '@/testing/staff';

/**
 * The lot "soon" expires on this very day and can still be sold.
 */
const NOW = '2026-03-02T01:00:00.000Z';
/**
 * The price must match the 12,000 centavos of the seeded product, or the sale is refused for price
 * drift.
 */
const soap = { product_id: 'soap', quantity: 1, unit_price: 120 };

/**
 * Matches refusals that carry an error_code, the last argument that the pricing code hands to
 * fail.
 */
const coded = (message: string, error_code: string) => ({ response: { status: 422, data: { message, error_code } } });

let shop: Shop;
let shift: string;
beforeEach(async () => {
  shop = await openShop({ at: NOW });
  const dates = { created_at: NOW, updated_at: NOW };
  await insertRow(shop.db, 'customers', { id: 'ana', name: 'Ana Cruz', payment_terms: 'net_30', ...dates });
  await insertRow(shop.db, 'payment_methods', { id: 'account', name: 'On account', type: 'account' });
  await insertRow(shop.db, 'discount_types', { id: 'half', name: 'Half', code: 'HALF', type: 'percentage', value: 50 });
  await addProduct(shop.db, 'soap', { onHand: 100, selling_price: 12_000, vat_rate: 0.12 });
  // The 30 on hand are split over the two lots below, 20 and 10. A pack is a crate of 12, more
  // than the smaller lot holds, so selling one has to draw on both.
  await addProduct(shop.db, 'milk', {
    onHand: 30,
    selling_price: 1000,
    track_batches: 1,
    purchase_pack_size: 12,
    purchase_pack_unit: 'crate',
  });
  // Added before the lot that expires sooner, so taking "soon" first can't be a mere result of
  // insertion order.
  await addLot(shop.db, 'late', 'milk', 20, { expiry_date: '2026-05-01' });
  await addLot(shop.db, 'soon', 'milk', 10, { expiry_date: '2026-03-02' });
  await addProduct(shop.db, 'delivery', { selling_price: 5000, is_trackable: 0 });
  shift = await openShift(shop);
});
afterEach(() => shop.close());

/** One soap for 120, paid in cash, with the changes from the given body. */
async function sellSoap(body: object = {}, key?: string): Promise<PosTransaction> {
  // Keys of the body replace the defaults whole: a test that passes items but no payments still
  // pays 120 in cash.
  return sell(shop, shift, { items: [soap], payments: tenders({ pm_cash: 120 }), ...body }, key);
}

async function sales(): Promise<PosTransaction[]> {
  return (await shop.api.get<{ data: PosTransaction[] }>('/pos/transactions')).data.data;
}

test('the reply to a sale matches the records, and its goods leave the stock', async () => {
  const manager = await addStaff(shop.db, 'Max', 'role_manager');
  const half = { code: 'HALF', id: 'half', name: 'Half' };
  // Mixes several cases in one sale: a pack, an untracked service with its own discount, an amount
  // sent as text, and a payment of 0 whose unknown method does no harm because zero amounts are
  // dropped before methods are looked up. The customer_name is ignored because a customer is
  // chosen.
  const sale = await sellSoap({
    customer_id: 'ana',
    customer_name: 'Not Ana',
    discount_type_id: 'half',
    discount_approved_by: manager.id,
    items: [
      { product_id: 'milk', quantity: 1, unit_price: 120, sell_uom: 'pack' },
      {
        product_id: 'delivery',
        quantity: 1,
        unit_price: 50,
        discount_type_id: 'half',
        discount_amount: 25,
        discount_id_number: 'PWD-7',
      },
      { ...soap, quantity: 10 },
    ],
    payments: [
      { payment_method_id: 'pm_gcash', amount: 600, reference_no: 'G-1' },
      { payment_method_id: 'pm_cash', amount: '100' },
      { payment_method_id: 'gone', amount: 0 },
    ],
  });
  // The milk line names no lot, although its goods come out of two.
  const shared = { variant_name: null, lot_number: null, expiry_date: null };
  // The crate costs 120, the delivery 50 less its own 25, and the soaps 1,200, which makes a
  // subtotal of 1,345. Half off leaves 672.50, and 600 by GCash with 100 in cash gives 27.50
  // change. The delivery's discount_amount holds both discounts: 25 of its own and 12.50 as its
  // share of the sale's.
  expect(sale).toMatchObject({
    transaction_no: 'SI-000001',
    transacted_at: NOW,
    status: 'completed',
    subtotal: 1345,
    discount_amount: 672.5,
    total_amount: 672.5,
    cash_tendered: 100,
    amount_tendered: 100,
    change_given: 27.5,
    amount_charged_to_account: 0,
    points_earned: 1,
    discount_type: half,
    discount_approved_by: manager.id,
    discount_approver: { id: manager.id, first_name: 'Max', last_name: '' },
    customer: { id: 'ana', first_name: 'Ana Cruz', last_name: '', customer_no: null },
    customer_name: null,
    cashier: { first_name: 'Owner', last_name: '' },
    session: { id: shift, session_no: 'SHIFT-000001' },
    terminal: { id: 'local-terminal', name: 'Main Register' },
    branch: { id: 'main', name: 'Corner Store' },
    items_count: 3,
    payments: [
      { amount: 600, reference_no: 'G-1', payment_method: { id: 'pm_gcash', name: 'GCash', type: 'ewallet' } },
      { amount: 100, reference_no: null, payment_method: { id: 'pm_cash', name: 'Cash', type: 'cash' } },
    ],
    items: [
      { ...shared, product_name: 'milk', quantity: 1, unit: 'crate', sell_uom: 'crate', pack_size: 12, line_total: 60 },
      { discount_amount: 37.5, discount_type: half, discount_id_number: 'PWD-7', line_total: 12.5 },
      { quantity: 10, unit: 'pc', sell_uom: null, unit_price: 120, discount_amount: 600, line_total: 600 },
    ],
  });
  expect((await shop.api.get<unknown>(`/pos/transactions/${sale.id}`)).data).toEqual(sale);

  const movements = await shop.db.all(
    'SELECT product_id, qty, batch_id, note, reference_id, transacted_at FROM inventory_transactions ORDER BY rowid',
  );
  const moved = { note: 'SI-000001', reference_id: sale.id, transacted_at: NOW };
  // The 12 pieces of the crate empty the lot that expires first, and the other lot gives the
  // remaining 2. The delivery isn't trackable, so it moves no stock.
  expect(movements).toEqual([
    { product_id: 'milk', qty: -10, batch_id: 'soon', ...moved },
    { product_id: 'milk', qty: -2, batch_id: 'late', ...moved },
    { product_id: 'soap', qty: -10, batch_id: null, ...moved },
  ]);
  const { data: points } = await shop.api.get<unknown>('/loyalty/customers/ana');
  expect(points).toMatchObject({ loyalty: { balance: 1 } });
});

test('each line tells its own discount, whatever has become of the discount since', async () => {
  for (const [type, value] of Object.entries({ thirty: 30, five: 5 })) {
    await insertRow(shop.db, 'discount_types', { id: type, name: type, type: 'percentage', value });
  }
  // The amounts are what the register would show, 30% and 5% of 120. They must match the computed
  // discounts, or the sale is refused.
  const items = [
    { ...soap, discount_type_id: 'thirty', discount_amount: 36 },
    { ...soap, discount_type_id: 'five', discount_amount: 6 },
    soap,
  ];
  // The lines come to 84, 114 and 120 after their own discounts, 318 together, and half of that is
  // due.
  const sale = await sellSoap({ items, discount_type_id: 'half', payments: tenders({ pm_cash: 159 }) });
  const discounts = async () => {
    const { data } = await shop.api.get<PosTransaction>(`/pos/transactions/${sale.id}`);
    return data.items?.map((item) => [item.line_discount_amount, item.discount_amount]);
  };
  // Each pair is the line's own discount and its whole discount, which adds half of what remained:
  // 36 + 42, 6 + 57 and 0 + 60.
  const given = [
    [36, 78],
    [6, 63],
    [0, 60],
  ];
  // Changes every type, so the reply can only stay the same if it relies on what was stored with
  // the sale.
  await shop.db.run('UPDATE discount_types SET value = 10');
  expect(await discounts()).toEqual(given);

  // As older sales were stored, which need the discounts of then.
  await shop.db.run('UPDATE pos_transaction_items SET line_discount_amount = NULL');
  // With the stored amounts gone, the types get back the values they had at the sale. The sale's
  // own discount, "half", stays at 10, and the result must still be the same.
  for (const [type, value] of Object.entries({ thirty: 30, five: 5 })) {
    await saveRow(shop.db, 'discount_types', type, { value });
  }
  expect(await discounts()).toEqual(given);
});

// The soap costs 120. Tenders of 150 give 30 change, 119.99 is accepted as one centavo short, and
// 100 on account leaves 20 to pay in cash.
test.each([
  ['the change comes from what was too much', { pm_cash: 50, pm_gcash: 100 }, 50, 30, 2],
  ['a centavo may be missing', { pm_cash: 119.99 }, 119.99, 0, 1],
  ['nothing is due beside the account', { account: 100, pm_cash: 20 }, 20, 0, 2],
])('tenders: %s', async (_rule, paid, cash, change, rows) => {
  const sale = await sellSoap({ customer_id: 'ana', payments: tenders(paid) });
  expect(sale).toMatchObject({ cash_tendered: cash, change_given: change });
  expect(sale.payments).toHaveLength(rows);
});

test('a free sale has no payments', async () => {
  // The list may not be empty, so a free sale sends an entry of 0, which isn't stored. The
  // discount of 500 is more than the price and brings the total to 0, not below.
  const payments = [{ payment_method_id: 'pm_cash', amount: 0 }];
  const sale = await sellSoap({ items: [{ ...soap, discount_amount: 500 }], payments });
  expect(sale).toMatchObject({ total_amount: 0, payments: [] });
});

test('the part on account is charged to the customer up to the total, and is due by their terms', async () => {
  const sale = await sellSoap({ customer_id: 'ana', payments: [{ payment_method_id: 'account', amount: 500 }] });
  expect(sale.amount_charged_to_account).toBe(120);
  const ledger = await shop.db.all(
    'SELECT entry_type, debit, running_balance, reference_id, note, due_date FROM customer_ar_ledger',
  );
  const charge = { entry_type: 'charge', debit: 12_000, running_balance: 12_000, note: 'POS SI-000001' };
  // The terms net_30 put the due date 30 days after the sale: from March 2 to April 1. Only 120 of
  // the 500 offered is charged, stored as 12,000 centavos.
  expect(ledger).toEqual([{ ...charge, reference_id: sale.id, due_date: '2026-04-01T01:00:00.000Z' }]);
});

test('a sale is refused for the first thing that is wrong, and leaves nothing behind', async () => {
  // Leaves a closed shift to be refused, and a second, open one for the later steps.
  await closeShift(shop, shift);
  const open = await openShift(shop);
  const drift = 'Line prices do not match the server price list. Refresh the register and try again.';
  const method = 'The selected payment method is invalid.';
  const account = { payment_method_id: 'account', amount: 20 };
  // Of the 12,100.00 that are due at last.
  const cash = { payment_method_id: 'pm_cash', amount: 12_099.98 };
  // Makes the method inactive, so that one step can show it refused just like a missing one.
  await shop.db.run("UPDATE payment_methods SET is_active = 0 WHERE id = 'pm_gcash'");

  // Each step corrects what was refused, and leaves everything else as wrong as before.
  const steps: [object, object][] = [
    [{ session_id: '', payments: [], items: [] }, refusal('The session id field is required.', 'session_id')],
    [{ session_id: 'none' }, refusal('The selected session id is invalid.', 'session_id')],
    [
      { session_id: shift },
      {
        response: {
          status: 422,
          data: {
            message: 'This session is closed. Open a new session to sell.',
            errors: { session_id: ['This session is closed.'] },
          },
        },
      },
    ],
    [{ session_id: open }, refusal('At least one payment is required.', 'payments')],
    [{ payments: [cash, { amount: 'ten' }] }, refusal('At least one item is required.', 'items')],
    [{ items: [{ ...soap, quantity: 4_801_234_567_890 }] }, refusal('The quantity is too large.', 'items.0.quantity')],
    [{ items: [{ ...soap, quantity: 101, unit_price: 119 }] }, coded(drift, 'PRICE_DRIFT')],
    [{ items: [{ ...soap, quantity: 101 }] }, refusal('The amount must be a number.', 'payments.1.amount')],
    [{ payments: [cash, { amount: 1e17 }] }, refusal('The amount is too large.', 'payments.1.amount')],
    [{ payments: [cash, { amount: 1 }] }, refusal(method, 'payments.1.payment_method_id')],
    [
      { payments: [cash, { payment_method_id: 'pm_gcash', amount: 1 }] },
      refusal(method, 'payments.1.payment_method_id'),
    ],
    [
      { payments: [cash, account], offline: true, transacted_at: '2026-02-30T01:00:00Z' },
      refusal('The transacted at is not a valid date.', 'transacted_at'),
    ],
    [{ transacted_at: NOW }, refusal('A customer is required to charge an amount to account')],
    [{ customer_id: 'ana' }, coded('Payment insufficient. Total: 12100, Paid: 12099.98', 'PAYMENT_INSUFFICIENT')],
    [{ payments: [{ ...cash, amount: 12_100 }, account] }, refusal('Insufficient stock for soap: have 100, need 101')],
  ];
  // The tables that must still be empty after each refusal.
  const tables = [
    'pos_transactions',
    'pos_transaction_items',
    'pos_payments',
    'inventory_transactions',
    'customer_ar_ledger',
  ];
  // The same object is carried through all steps. Each step overwrites only the keys it names, so
  // the remaining faults stay in place and the order of the checks is tested too. Moving a check
  // in the checkout means moving its step here.
  const body = {};
  for (const [mend, expected] of steps) {
    Object.assign(body, mend);
    await expect(sellSoap(body)).rejects.toMatchObject(expected);
    for (const table of tables) expect(await shop.db.all(`SELECT * FROM ${table}`)).toEqual([]);
  }
  // Once low stock is allowed, the last refused body goes through unchanged. Its number is the
  // first one, so the refusals used none up.
  await shop.api.put('/settings/tenant', { preferences: { allow_low_stock_ordering: true } });
  expect(await sellSoap(body)).toMatchObject({ transaction_no: 'SI-000001', amount_charged_to_account: 20 });
});

test('a sale that exceeds the stock is refused before anything is written', async () => {
  // Makes any insert into that table fail with another message, so the expected one can only come
  // from a check that ran earlier.
  await shop.db.exec("CREATE TRIGGER early BEFORE INSERT ON kv BEGIN SELECT RAISE(ABORT, 'too early'); END");
  // Lines of the same product share its stock: the first takes 60 of the 100, and the second finds
  // only 40.
  const items = [
    { ...soap, quantity: 60 },
    { ...soap, quantity: 50 },
  ];
  const payments = [{ payment_method_id: 'pm_cash', amount: 13_200 }];
  await expect(sellSoap({ items, payments })).rejects.toMatchObject(
    refusal('Insufficient stock for soap: have 40, need 50'),
  );
});

test('the register can’t sell what draft orders have reserved, even after overselling', async () => {
  await addDraft(shop.db, 'draft', 'milk', 20);
  // The lots still contain 30.
  await shop.db.run("UPDATE inventory SET qty_on_hand = 25 WHERE product_id = 'milk'");
  const milk = { product_id: 'milk', unit_price: 10 };
  await expect(sellSoap({ items: [{ ...milk, quantity: 6 }] })).rejects.toMatchObject(
    refusal('Insufficient stock for milk: have 5, need 6'),
  );
  expect(await sellSoap({ items: [{ ...milk, quantity: 5 }] })).toMatchObject({ total_amount: 50 });
});

test('if a sale’s reply can’t be built there is no sale, so that the register can try again', async () => {
  // Takes away a table that the reply needs. The sale and its reply share one transaction, so the
  // failure must undo the sale, and the next attempt gets the first number.
  await shop.db.exec('ALTER TABLE pos_return_items RENAME TO gone');
  await expect(sellSoap()).rejects.toMatchObject({ response: { status: 422 } });
  await shop.db.exec('ALTER TABLE gone RENAME TO pos_return_items');
  expect(await sellSoap()).toMatchObject({ transaction_no: 'SI-000001' });
  expect(await sales()).toHaveLength(1);
});

test('entering one’s own price needs its permission', async () => {
  // The flag lets 9 pass although the list says 120. The first sale is made by the owner, the
  // second by someone who may sell but not set prices.
  const items = [{ ...soap, unit_price: 9, price_override: true }];
  expect(await sellSoap({ items })).toMatchObject({ total_amount: 9 });
  shop.as(await addStaff(shop.db, 'Cora', ['pos.transactions.create']));
  await expect(sellSoap({ items })).rejects.toMatchObject({
    response: { status: 403, data: { error_code: 'OVERRIDE_NOT_PERMITTED' } },
  });
});

test('a key always stands for one sale, however often and whenever it is sent', async () => {
  // Both requests are under way at once, and the later one must find the earlier one's sale.
  const [first, second] = await Promise.all([sellSoap({}, 'key'), sellSoap({}, 'key')]);
  expect(second).toEqual(first);
  await closeShift(shop, shift);
  // The shift is closed and the cart is empty, which would both be refused in a new sale. The key
  // is looked up before any of that is checked.
  expect(await sellSoap({ items: [] }, 'key')).toEqual(first);
  expect(await sales()).toHaveLength(1);
  expect(await shop.db.all('SELECT qty FROM inventory_transactions')).toEqual([{ qty: -1 }]);
});

test('a sale at the moment when its shift closes is either in the drawer’s cash or refused', async () => {
  // Either may win. A refused sale becomes null, and the expected cash must be 0 or 120 to match
  // the number of sales stored.
  const [closed] = await Promise.all([closeShift(shop, shift), sellSoap().catch(() => null)]);
  expect(closed.data.expected_cash).toBe((await sales()).length * 120);
});

test('without a key, every request is a sale', async () => {
  await Promise.all([sellSoap(), sellSoap()]);
  // The list gives the newest sale first.
  expect((await sales()).map((sale) => sale.transaction_no)).toEqual(['SI-000002', 'SI-000001']);
});

// The sent time counts only together with the offline flag, and is stored in UTC: 18:30 at +08:00
// becomes 10:30. In the other two cases the sale gets the current time.
test.each([
  [{ offline: true, transacted_at: '2026-03-01T18:30:00+08:00' }, '2026-03-01T10:30:00.000Z'],
  [{ offline: true }, NOW],
  [{ transacted_at: '2026-03-01T18:30:00+08:00' }, NOW],
])('a sale with %j', async (body, at) => {
  expect(await sellSoap(body)).toMatchObject({ transacted_at: at });
  const stored = await shop.db.all<{ at: string }>(
    `SELECT created_at AS at FROM pos_transaction_items UNION ALL SELECT created_at FROM pos_payments
    UNION ALL SELECT transacted_at FROM inventory_transactions`,
  );
  // One row each from the items, the payments and the stock movements, all with the time of the
  // sale.
  expect(stored).toEqual([{ at }, { at }, { at }]);
});

test('a discount keeps its approver, even if they have left since or do other work now', async () => {
  const cashier = await addStaff(shop.db, 'Cora', 'role_cashier');
  const manager = await addStaff(shop.db, 'Max', 'role_manager');
  const left = await addStaff(shop.db, 'Lea', 'role_manager');
  await shop.db.run('UPDATE users SET is_active = 0 WHERE id = ?', [left.id]);
  const discount = { discount_type_id: 'half' };
  // Any known user is kept, whatever their role and even when inactive. An unknown id is stored as
  // null without refusing the sale, and so is any approver of a sale without a discount.
  for (const [body, approver] of [
    [{ ...discount, discount_approved_by: manager.id }, manager.id],
    [{ ...discount, discount_approved_by: cashier.id }, cashier.id],
    [{ ...discount, discount_approved_by: left.id }, left.id],
    [{ ...discount, discount_approved_by: 'nobody' }, null],
    [{ discount_approved_by: manager.id }, null],
  ] as const) {
    expect((await sellSoap(body)).discount_approved_by).toBe(approver);
  }
});

test('a walk-in customer’s name is stored, up to 150 characters', async () => {
  // The sign takes two UTF-16 units, so a cut by string length would keep only 75. The leading
  // space is trimmed before counting.
  expect(await sellSoap({ customer_name: ` ${'🧼'.repeat(151)}` })).toMatchObject({
    customer: null,
    customer_name: '🧼'.repeat(150),
  });
});
