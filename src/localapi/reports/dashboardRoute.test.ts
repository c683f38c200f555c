/*
 * Seeds a shop's database and checks what GET /dashboard replies, from the empty shop through
 * revenue, top products, debts, stock alerts and recent events to the number of queries and the
 * permission. Each test gets its own shop, opened at a fixed noon, and the expected dates and ages
 * are counted from that instant. Rows are written in centavos while the reply is in pesos, so 5000
 * put in comes back as 50. Most expectations use toMatchObject, which ignores fields they don't
 * name but compares arrays by length and order.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

import { setKv } from '@/devicedb/kv';
import { insertRow } from '@/devicedb/rows';
import { addExpense, addOrder, addPayment, addSale, addSaleLine } from '@/testing/documents';
import { addCustomer, addLot, addProduct } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';
import { addStaff } from '@/testing/staff';

/** Noon of a Monday. */
const NOW = '2026-03-02T04:00:00.000Z';
/**
 * Milliseconds in a day.
 */
const DAY = 86_400_000;

let shop: Shop;
beforeEach(async () => {
  // The route takes the time from the clock, so the expected windows hold only while the shop's
  // time is NOW.
  shop = await openShop({ at: NOW });
  // The ids serve as names too, which is why replies can be checked for 'Ana' both as customer_id
  // and as customer_name.
  for (const id of ['Ana', 'Ben', 'Cora', 'Dan']) await addCustomer(shop.db, id);
});
afterEach(() => shop.close());

async function dashboard(period?: string) {
  // Only the part of the reply that a test reads by field is typed. Without a period the route
  // falls back to seven days.
  const { data } = await shop.api.get<{ revenue_chart: { data: { period: string }[] } }>('/dashboard', {
    params: { period },
  });
  return data;
}

/** The same time of day, days ago. */
function ago(days: number): string {
  // A negative number lies ahead: ago(-1) is noon tomorrow.
  return new Date(Date.parse(NOW) - days * DAY).toISOString();
}

async function owe(id: string, balance: number) {
  // Sets the balance alone, with no order or ledger entry behind it, so a test can let the balance
  // and the documents differ on purpose.
  await shop.db.run('UPDATE customers SET current_balance = ? WHERE id = ?', [balance, id]);
}

test('a new shop has a dashboard of zeros', async () => {
  const nothing = { data: [] };
  // toEqual instead of toMatchObject, so a field added to the reply has to be added here too. The
  // change is null because there is no earlier revenue to divide by, and the three ages are listed
  // even when nobody owes.
  expect(await dashboard()).toEqual({
    summary: {
      revenue: { current: 0, change_percent: null },
      expenses: 0,
      profit: 0,
      outstanding_ar: 0,
      pos: { total: 0, total_txns: 0 },
      sales: { total_txns: 0 },
      orders: { pending: 0 },
      backup: { last_at: null, has_data: false },
      receivables_overdue: { count: 0, amount: 0, over_30: 0 },
      inventory_alerts: { low_stock: 0, out_of_stock: 0, expiring_soon: 0, expired: 0 },
    },
    revenue_chart: { data: expect.any(Array) },
    top_products: nothing,
    recent_collections: nothing,
    recent_activity: nothing,
    inventory_alerts: { out_of_stock: [], low_stock: [], near_expiry: [] },
    outstanding_ar: {
      total_outstanding: 0,
      aging: [
        { label: 'Current', amount: 0 },
        { label: '1-7 days', amount: 0 },
        { label: '8+ days', amount: 0 },
      ],
      top_unpaid: [],
    },
  });
});

// Today is one of the days: 30 days are the 28 of February and two of March. '1y' isn't a known
// period and gets the seven days of the default.
test.each([
  ['30d', 30, '2026-02-01'],
  ['90d', 90, '2025-12-03'],
  ['1y', 7, '2026-02-24'],
])('the chart of %s has %i days from %s on', async (period, count, first) => {
  const days = (await dashboard(period)).revenue_chart.data.map((day) => day.period);
  expect(days).toHaveLength(count);
  expect([days.at(0), days.at(-1)]).toEqual([first, '2026-03-02']);
});

test('revenue is the money received, by business day, beside that of the days before', async () => {
  // The week began at 16:00 UTC of the 23rd.
  await addSale(shop.db, 'last second before', '2026-02-23T15:59:59.999Z', 20_000);
  // Midnight in the shop, so the sale belongs to 24 February. The one a millisecond earlier falls
  // in the seven days before and is all the revenue there: 200 pesos.
  await addSale(shop.db, 'first', '2026-02-23T16:00:00.000Z', 5000);
  // Only the 7000 not charged to the account count as received. The cash refund below takes off
  // 2000, which leaves 50 pesos for 2 March.
  await addSale(shop.db, 'this moment', NOW, 10_000, { amount_charged_to_account: 3000 });
  await addSale(shop.db, 'void', NOW, 99_000, { status: 'voided' });
  // Noon of 16 February, a day before the earlier seven days begin. If it were counted, the change
  // wouldn't be 50 percent.
  await addSale(shop.db, 'too long ago', ago(14), 99_000);
  await addSale(shop.db, 'still to come', ago(-1), 99_000);
  // Money paid on account counts on the day it came in: 21,000 less the order refund of 1000 gives
  // the 200 pesos of 1 March.
  await addPayment(shop.db, 'paid', ago(1), 21_000);
  await addPayment(shop.db, 'void', ago(1), 99_000, { status: 'void' });
  const posReturn = { sale_id: 'first', reason: 'damaged', created_at: NOW };
  await insertRow(shop.db, 'pos_returns', { id: '1', refund_method: 'cash', refund_amount: 2000, ...posReturn });
  // A credit note hands out no money, so its 99 must not lower the revenue. The same goes for the
  // order return with adjust_order.
  await insertRow(shop.db, 'pos_returns', { id: '2', refund_method: 'credit_note', refund_amount: 99, ...posReturn });
  // Worth nothing and outside both periods; it is there for the two returns to refer to.
  await addOrder(shop.db, 'order', ago(30), 0);
  const orderReturn = { order_id: 'order', customer_id: 'Ana', reason: 'damaged', created_at: ago(1) };
  await insertRow(shop.db, 'order_returns', { id: '1', credit_action: 'refund', amount: 1000, ...orderReturn });
  await insertRow(shop.db, 'order_returns', { id: '2', credit_action: 'adjust_order', amount: 99, ...orderReturn });
  // The first instant of 2 March in the shop, so the chart shows it on the last day.
  await addExpense(shop.db, 'Rent', '2026-03-01T16:00:00.000Z', 50_000);
  await addExpense(shop.db, 'Void', '2026-03-01T16:00:00.000Z', 99_000, { status: 'voided' });
  await addExpense(shop.db, 'Last month', ago(20), 99_000);

  // 50 + 200 + 50 make 300, which is 50 percent more than 200, and less 500 spent it is -200. The
  // register has two sales worth 100 after the refund; the third transaction under sales is the
  // payment.
  expect(await dashboard('7d')).toMatchObject({
    summary: {
      revenue: { current: 300, change_percent: 50 },
      expenses: 500,
      profit: -200,
      pos: { total: 100, total_txns: 2 },
      sales: { total_txns: 3 },
      backup: { has_data: true },
    },
    revenue_chart: {
      data: [
        { period: '2026-02-24', total: 50, expenses: 0 },
        { period: '2026-02-25', total: 0, expenses: 0 },
        { period: '2026-02-26', total: 0, expenses: 0 },
        { period: '2026-02-27', total: 0, expenses: 0 },
        { period: '2026-02-28', total: 0, expenses: 0 },
        { period: '2026-03-01', total: 200, expenses: 0 },
        { period: '2026-03-02', total: 50, expenses: 500 },
      ],
    },
  });
});

test('the top products count sales from the register and from orders', async () => {
  await addSale(shop.db, 'sale', NOW, 0);
  await addSale(shop.db, 'void', NOW, 0, { status: 'voided' });
  // Eight days ago is outside the default week.
  await addSale(shop.db, 'old', ago(8), 0);
  await addOrder(shop.db, 'order', NOW, 0);
  await addOrder(shop.db, 'draft', NOW, 0, { status: 'pending' });
  // The lines fall from 1000 for A to 500 for F, so from this sale alone F would be last and left
  // out of a list of five.
  for (const [index, product] of ['A', 'B', 'C', 'D', 'E', 'F'].entries()) {
    await addSaleLine(shop.db, 'sale', product, 1, 1000 - index * 100);
  }
  // Either of these two lines would put E first if it were counted. With its 600 it comes sixth
  // and is dropped.
  await addSaleLine(shop.db, 'void', 'E', 1, 9000);
  await addSaleLine(shop.db, 'old', 'E', 1, 9000);
  for (const order of ['order', 'draft']) {
    // The order's line has another name for the same product: both must merge by product_id, and
    // the reply shows this name. F gets 500 + 800 = 1300, so 13 pesos, and 1 + 2.5 pieces.
    // Counting the pending order as well would make it 21.
    const line = { product_id: 'F', product_name: 'F, renamed', tax_class: 'vatable', quantity: 2.5, unit_price: 0 };
    await insertRow(shop.db, 'order_items', { id: order, order_id: order, ...line, line_total: 800 });
  }
  expect(await dashboard()).toMatchObject({
    top_products: {
      data: [
        { product_id: 'F', product_name: 'F, renamed', total_revenue: 13, total_qty: 3.5 },
        { product_id: 'A', product_name: 'A', total_revenue: 10, total_qty: 1 },
        { product_id: 'B', product_name: 'B', total_revenue: 9, total_qty: 1 },
        { product_id: 'C', product_name: 'C', total_revenue: 8, total_qty: 1 },
        { product_id: 'D', product_name: 'D', total_revenue: 7, total_qty: 1 },
      ],
    },
  });
});

test('the top products of three months are added up over all of them', async () => {
  // Rice never leads in a single stretch: Soap beats it 80 days ago, and Milk's 500 beats either
  // of its 300s. Only the sum of 600 puts it first, so a list made of each stretch's best few
  // could miss it.
  for (const [days, product, quantity, total] of [
    [80, 'Rice', 0.1, 300],
    [80, 'Soap', 1, 400],
    [40, 'Rice', 0.2, 300],
    [0, 'Milk', 1, 500],
  ] as const) {
    await addSale(shop.db, `${product} ${days}`, ago(days), 0);
    await addSaleLine(shop.db, `${product} ${days}`, product, quantity, total);
  }
  // The quantity must be exactly 0.3, though 0.1 + 0.2 in floating point is 0.30000000000000004.
  expect(await dashboard('90d')).toMatchObject({
    top_products: {
      data: [
        { product_id: 'Rice', total_revenue: 6, total_qty: 0.3 },
        { product_id: 'Milk', total_revenue: 5, total_qty: 1 },
        { product_id: 'Soap', total_revenue: 4, total_qty: 1 },
      ],
    },
  });
});

test('what customers owe follows their balances, oldest first', async () => {
  // Ana's balance covers both orders and a register sale.
  await owe('Ana', 100_000);
  await addOrder(shop.db, 'A1', ago(60), 60_000, { due_date: ago(40) });
  await addOrder(shop.db, 'A2', ago(60), 40_000, { due_date: ago(5), amount_paid: 10_000 });
  // Two ledger charges that differ in what they refer to. The one for a register sale is a debt of
  // its own; the one for an order must not count, since the orders are already there with what is
  // open on them.
  const entry = { customer_id: 'Ana', entry_type: 'charge', running_balance: 0, created_at: NOW };
  const charge = { debit: 10_000, transaction_date: ago(9), ...entry };
  await insertRow(shop.db, 'customer_ar_ledger', {
    id: '1',
    reference_type: 'pos_transaction',
    due_date: ago(1),
    ...charge,
  });
  await insertRow(shop.db, 'customer_ar_ledger', { id: '2', reference_type: 'order', due_date: ago(0), ...charge });
  // Ben's holds a credit of 200, which pays half of the order due first.
  await owe('Ben', 50_000);
  await addOrder(shop.db, 'B1', ago(9), 40_000, { customer_id: 'Ben', due_date: ago(8) });
  await addOrder(shop.db, 'B2', ago(9), 30_000, { customer_id: 'Ben', due_date: ago(-3) });
  // Cora's credit pays all; Dan owes outside orders, due at once.
  await addOrder(shop.db, 'C1', ago(9), 30_000, { customer_id: 'Cora' });
  // No order explains this balance, so its 5 pesos stand under Current.
  await owe('Dan', 500);
  // Neither a pending nor a cancelled order is owed, however old, so the figures must stay as if
  // these weren't there.
  for (const status of ['pending', 'cancelled']) await addOrder(shop.db, status, ago(99), 1000, { status });

  // Current is B2 and Dan, 300 + 5. One to seven days is the rest of A2 and the register sale, 300
  // + 100. Eight days and more is A1 and the rest of B1, 600 + 200. The overdue amount is the last
  // two together, and only A1 is more than 30 days late.
  expect(await dashboard()).toMatchObject({
    summary: {
      outstanding_ar: 1505,
      // A1, A2, Ana's register sale and B1.
      receivables_overdue: { count: 4, amount: 1200, over_30: 1 },
    },
    outstanding_ar: {
      total_outstanding: 1505,
      aging: [
        { label: 'Current', amount: 305 },
        { label: '1-7 days', amount: 400 },
        { label: '8+ days', amount: 800 },
      ],
      top_unpaid: [
        { customer_id: 'Ana', customer_name: 'Ana', outstanding: 1000 },
        { customer_id: 'Ben', customer_name: 'Ben', outstanding: 500 },
        { customer_id: 'Dan', customer_name: 'Dan', outstanding: 5 },
      ],
    },
  });
});

test('a debt is a day late 24 hours after it was due', async () => {
  await owe('Ana', 3000);
  await addOrder(shop.db, 'late', ago(9), 1000, { due_date: ago(1) });
  // Due one millisecond after the other, so it is short of a full day late and stays out of both
  // count and amount.
  await addOrder(shop.db, 'not yet', ago(9), 2000, { due_date: new Date(Date.parse(ago(1)) + 1).toISOString() });
  expect(await dashboard()).toMatchObject({ summary: { receivables_overdue: { count: 1, amount: 10 } } });
});

test('alerts count all products and lots that are short, and list the first ones', async () => {
  // One setting is stored as text and the other as a number; both have to work.
  await setKv(shop.db, 'tenant_preferences', '{"low_stock_alert_days":"10","expiry_alert_days":5}');
  // Less than nothing on hand is reported as out of stock with a quantity of 0.
  await addProduct(shop.db, 'Owed', { onHand: -2 });
  await addProduct(shop.db, 'At its reorder point', { onHand: 10, reorderPoint: 10 });
  await addProduct(shop.db, 'Lasts 10 days', { onHand: 20 });
  await addProduct(shop.db, 'Lasts 5 days', { onHand: 10 });
  await addProduct(shop.db, 'Lasts 11 days', { onHand: 22 });
  // Keeps no stock, so it must appear neither as low nor as out.
  await addProduct(shop.db, 'Service', { is_trackable: 0 });
  await addSale(shop.db, 'sale', ago(7), 0);
  // Seven packs of 2 are 14 pieces in a week, 2 a day. So 20 on hand last exactly 10 days and are
  // low, while 22 last 11 and aren't. Ignoring the pack size would halve the use and double the
  // days.
  for (const days of [5, 10, 11]) await addSaleLine(shop.db, 'sale', `Lasts ${days} days`, 7, 0, { pack_size: 2 });
  await addLot(shop.db, 'expired', 'Lasts 11 days', 1, { expiry_date: '2026-03-01' });
  // Five days from 2 March is the 7th, which is still within the alert days; the lot of the 8th
  // isn't.
  await addLot(shop.db, 'soon', 'Lasts 11 days', 2.5, { expiry_date: '2026-03-07' });
  await addLot(shop.db, 'later', 'Lasts 11 days', 1, { expiry_date: '2026-03-08' });

  const lot = { product_name: 'Lasts 11 days', variant_name: null, warehouse_name: 'Main' };
  const expired = { lot_number: 'expired', expiry_date: '2026-03-01', days_until_expiry: -1, remaining_quantity: 1 };
  const soon = { lot_number: 'soon', expiry_date: '2026-03-07', days_until_expiry: 5, remaining_quantity: 2.5 };
  // The low ones are listed by how soon they run out, and the one without sales comes last.
  expect(await dashboard()).toMatchObject({
    summary: { inventory_alerts: { low_stock: 3, out_of_stock: 1, expiring_soon: 1, expired: 1 } },
    inventory_alerts: {
      out_of_stock: [{ product_name: 'Owed', qty_on_hand: 0 }],
      low_stock: [
        { product_name: 'Lasts 5 days', qty_on_hand: 10 },
        { product_name: 'Lasts 10 days', qty_on_hand: 20 },
        { product_name: 'At its reorder point', qty_on_hand: 10 },
      ],
      near_expiry: [
        { ...lot, ...expired },
        { ...lot, ...soon },
      ],
    },
  });

  // Six more products with nothing on hand. The counts still cover all of them, but those out of
  // stock now fill the five places of the list and leave none for the low ones.
  for (const id of ['1', '2', '3', '4', '5', '6']) await addProduct(shop.db, id);
  expect(await dashboard()).toMatchObject({
    summary: { inventory_alerts: { low_stock: 3, out_of_stock: 7 } },
    inventory_alerts: {
      out_of_stock: ['1', '2', '3', '4', '5'].map((name) => ({ product_name: name, qty_on_hand: 0 })),
      low_stock: [],
    },
  });
});

/**
 * The minute isn't padded, so it must have two digits to make a valid time. All these times lie in
 * the hour before NOW.
 */
function lastHour(minute: number): string {
  return `2026-03-02T03:${minute}:00.000Z`;
}

/** What opens the document in the drawer. */
function drawer(type: string, id: string, reference: string | null = id) {
  // A default only replaces undefined, so passing null keeps the reference null, as for a payment
  // without a number.
  return { type, reference, drawer_source: type, drawer_id: id };
}

test('recent activity mixes the latest events of all kinds', async () => {
  await addOrder(shop.db, 'SO-1', lastHour(10), 0);
  await addOrder(shop.db, 'SO-2', lastHour(11), 0, { status: 'cancelled' });
  await addPayment(shop.db, 'PAY-1', lastHour(12), 12_345);
  // Without a number the activity shows no reference, while the collections fall back on the id.
  await addPayment(shop.db, 'PAY-2', lastHour(13), 100, { status: 'void', payment_no: null });
  await addSale(shop.db, 'SI-1', lastHour(14), 0);
  await addSale(shop.db, 'SI-2', lastHour(15), 0, { amount_charged_to_account: 1 });
  // A quantity of 5 on one line is expected as '1 item': lines are counted, not pieces.
  await addSaleLine(shop.db, 'SI-1', 'Soap', 5, 0);
  // The sale has two payments, and the expected subtitle names the ewallet one of 20, not the cash
  // one of 10.
  for (const [method, amount] of [
    ['cash', 10],
    ['ewallet', 20],
  ] as const) {
    await insertRow(shop.db, 'pos_payments', { id: method, transaction_id: 'SI-1', method, amount, created_at: NOW });
  }
  await addSale(shop.db, 'void', lastHour(16), 0, { status: 'voided' });
  const receipt = { receipt_date: '2026-03-01', created_at: lastHour(10) };
  // Confirmed at minute 17 but created at minute 10. It has to appear at the time of confirmation,
  // and the draft below not at all.
  await insertRow(shop.db, 'goods_receipts', {
    id: 'gr',
    receipt_no: 'GR-1',
    status: 'confirmed',
    confirmed_at: lastHour(17),
    ...receipt,
  });
  await insertRow(shop.db, 'goods_receipts', { id: 'draft', ...receipt });
  await addExpense(shop.db, 'Ice', lastHour(17), 0);

  const reply = await dashboard();
  // Latest first; the receipt and the expense share a minute, and the receipt is expected ahead. A
  // cancelled order and a voided payment stay in the list with another title and color, but the
  // voided sale is gone.
  expect(reply).toMatchObject({
    recent_activity: {
      data: [
        {
          title: 'Stock received GR-1',
          subtitle: 'Supplier',
          occurred_at: lastHour(17),
          type: 'goods_receipt',
          color: 'orange',
          url: '/inventory/goods-receipts/gr',
        },
        { title: 'Expense: Ice', subtitle: 'General', occurred_at: lastHour(17), type: 'expense', color: 'red' },
        { title: 'SI-2', subtitle: '0 items · utang', color: 'green', ...drawer('pos', 'SI-2') },
        { title: 'SI-1', subtitle: '1 item · ewallet', color: 'green', ...drawer('pos', 'SI-1') },
        { title: 'Payment voided', subtitle: 'Ana', color: 'amber', ...drawer('payment', 'PAY-2', null) },
        { title: 'Payment received', subtitle: 'Ana', color: 'green', ...drawer('payment', 'PAY-1') },
        { title: 'Order SO-2 cancelled', subtitle: 'Ana', color: 'amber', ...drawer('order', 'SO-2') },
        { title: 'Order SO-1 created', subtitle: 'Ana', color: 'blue', ...drawer('order', 'SO-1') },
      ],
    },
    recent_collections: {
      data: [
        { reference: 'PAY-2', label: 'Ana', amount: 1, status: 'Void', status_color: 'amber', date: lastHour(13) },
        {
          reference: 'PAY-1',
          label: 'Ana',
          amount: 123.45,
          status: 'Paid',
          status_color: 'green',
          date: lastHour(12),
          drawer_source: 'payment',
          drawer_id: 'PAY-1',
        },
      ],
    },
  });
});

test('what was recorded with a date to come doesn’t stay the latest', async () => {
  const ahead = ago(-300);
  await addOrder(shop.db, 'SO-1', ahead, 0);
  await addSale(shop.db, 'SI-1', ahead, 0);
  await addExpense(shop.db, 'Ice', ahead, 0);
  // Dated 300 days ahead but recorded yesterday, so these take their place by when they were
  // recorded, behind the sale and the payment of the last hour.
  for (const check of [1, 2, 3, 4, 5]) await addPayment(shop.db, `check ${check}`, ahead, 1, { created_at: ago(1) });
  await addSale(shop.db, 'SI-2', lastHour(10), 0);
  await addPayment(shop.db, 'cash', lastHour(11), 1);
  // The first check is missing in both lists, as it is the sixth payment and five are taken. The
  // order, sale and expense dated ahead don't show up either.
  const shown = ['cash', 'SI-2', 'check 5', 'check 4', 'check 3', 'check 2'];
  expect(await dashboard()).toMatchObject({
    recent_activity: { data: shown.map((drawer_id) => ({ drawer_id })) },
    recent_collections: { data: shown.filter((id) => id !== 'SI-2').map((drawer_id) => ({ drawer_id })) },
  });
});

test('more customers don’t mean more queries', async () => {
  // The spy still passes calls on to the database, and clearing it before each count only forgets
  // the earlier calls. Only reads through all are counted.
  const reads = vi.spyOn(shop.db, 'all');
  const count = async () => {
    reads.mockClear();
    await dashboard();
    return reads.mock.calls.length;
  };
  const add = async (customer: number) => {
    await addCustomer(shop.db, `customer ${customer}`, { current_balance: 100 });
    await addOrder(shop.db, `order ${customer}`, ago(9), 100, { customer_id: `customer ${customer}` });
  };
  // The first count is taken with one debtor already there, so it compares 1 with 21 and not an
  // empty shop with a full one. Each added customer has both a balance and an open order, so that
  // a query per customer would show.
  await add(0);
  const before = await count();
  for (let customer = 1; customer <= 20; customer += 1) await add(customer);
  expect(await count()).toBe(before);
});

test('the dashboard needs its permission', async () => {
  // From here on the requests come from a cashier, whose role lacks the permission that the route
  // asks for.
  shop.as(await addStaff(shop.db, 'Cashier', 'role_cashier'));
  await expect(dashboard()).rejects.toMatchObject({ response: { status: 403 } });
});
