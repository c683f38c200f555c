import { afterEach, beforeEach, expect, test } from 'vitest';

import type { CollectionRecord } from '@/rules/records/CollectionRecord';
import type { CreditAccount, CreditStatement, CustomerStatement } from '@/rules/records/CreditAccount';
import type { CustomerRecord } from '@/rules/records/CustomerRecord';
import type { OrderInvoice } from '@/rules/records/SalesOrder';
import { dice } from '@/testing/dice';
import { fullDisk } from '@/testing/fullDisk';
import { addCustomer, addProduct } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';

const DAY = 86_400_000;

let shop: Shop;
beforeEach(async () => {
  shop = await openShop();
  await addCustomer(shop.db, 'ana', { payment_terms: 'net_7' });
  await addProduct(shop.db, 'tea', { is_trackable: 0 });
});
afterEach(() => shop.close());

/** A customer's account as it should be, in centavos. */
interface Account {
  balance: number;
  orders: Map<string, { total: number; paid: number }>;
  notes: Map<string, { amount: number; left: number }>;
  payments: Map<string, { amount: number; parts: [orderId: string, amount: number][] }>;
}

const cents = (amount: number) => Math.round(amount * 100);
const sum = (amounts: Iterable<number>) => [...amounts].reduce((total, amount) => total + amount, 0);

async function get<T>(url: string, params = {}): Promise<T> {
  return (await shop.api.get<T>(url, { params })).data;
}

/** What each page says about the account. The statement is read in two parts that meet on a certain day. */
async function told(meeting: string) {
  const next = new Date(Date.parse(meeting) + DAY).toISOString().slice(0, 10);
  const params = { customer_id: 'ana', per_page: 500 };
  const [customer, credit, statement, before, after, notes, open, payments, dashboard] = await Promise.all([
    get<CustomerRecord>('/customers/ana'),
    get<CreditAccount>('/customers/ana/credit'),
    get<CustomerStatement>('/customers/ana/statement'),
    get<CreditStatement>('/customers/ana/credit/statement', { to: meeting }),
    get<CreditStatement>('/customers/ana/credit/statement', { from: next }),
    get<{ summary: { total_available: number } }>('/customers/ana/credit-notes'),
    get<{ data: OrderInvoice[] }>('/orders/payable', params),
    get<{ data: CollectionRecord[] }>('/payments/collections', params),
    get<{ summary: { outstanding_ar: number } }>('/dashboard'),
  ]);
  expect(after.opening_balance).toBe(before.closing_balance);
  return {
    balances: [customer.current_balance, credit.account.balance, statement.balance, after.closing_balance].map(cents),
    owed: [sum(Object.values(credit.account.aging)), dashboard.summary.outstanding_ar].map(cents),
    ordered: [statement.total_invoiced, statement.total_paid].map(cents),
    creditLeft: cents(notes.summary.total_available),
    open: new Map(open.data.map((order) => [order.id, cents(order.amount_due)])),
    payments: new Map(payments.data.map((payment) => [payment.id, cents(payment.collection_total)])),
  };
}

function expected({ balance, orders, notes, payments }: Account): Awaited<ReturnType<typeof told>> {
  const dues = [...orders].map(([id, { total, paid }]) => [id, total - paid] as const);
  const all = [...orders.values()];
  return {
    balances: [balance, balance, balance, balance],
    owed: [Math.max(0, balance), Math.max(0, balance)],
    ordered: [sum(all.map(({ total }) => total)), sum(all.map(({ paid }) => paid))],
    creditLeft: sum([...notes.values()].map(({ left }) => left)),
    open: new Map(dues.filter(([, due]) => due > 0)),
    payments: new Map([...payments].map(([id, { amount }]) => [id, amount])),
  };
}

test.each([1, 2, 3])('whatever happens to an account, all pages agree on it (random days no. %d)', async (seed) => {
  const below = dice(seed);
  const pick = <T>(list: Iterable<T>): T | undefined => {
    const all = [...list];
    return all[below(all.length || 1)];
  };
  let now = Date.now();
  const account: Account = { balance: 0, orders: new Map(), notes: new Map(), payments: new Map() };
  const { orders, notes, payments } = account;
  const check = async () => {
    const meeting = new Date(now - below(60) * DAY).toISOString().slice(0, 10);
    expect(await told(meeting)).toEqual(expected(account));
  };

  const disk = fullDisk(shop.db);
  let lastKey = 0;
  /** The first try may fail at any statement. Then the request is repeated, and once more if it has a key. */
  async function post<T>(url: string, body: object, isKeyed = true): Promise<T> {
    lastKey += 1;
    const headers = isKeyed ? { 'Idempotency-Key': `${lastKey}` } : {};
    const send = async () => (await shop.api.post<T>(url, body, { headers })).data;
    disk.failAt(1 + below(20));
    const first = await send().catch(() => null);
    const failed = disk.hasFailed();
    if (failed) await check();
    const answer = failed || first === null ? await send() : first;
    if (isKeyed) expect(await send()).toEqual(answer);
    return answer;
  }

  const openOrders = () => [...orders].filter(([, { total, paid }]) => total > paid);
  const steps = {
    async order() {
      const total = 1 + below(50_000);
      const items = [{ product_id: 'tea', quantity: 1, unit_price: total / 100 }];
      const { order } = await post<{ order: { id: string } }>('/orders/complete', { customer_id: 'ana', items });
      orders.set(order.id, { total, paid: 0 });
      account.balance += total;
    },
    async pay() {
      const chosen = openOrders().filter(() => below(2) === 0);
      const due = sum(chosen.map(([, { total, paid }]) => total - paid));
      if (due === 0) return;
      const amount = 1 + below(due);
      // Some of them are recorded late.
      const payment_date = new Date(now - below(40) * DAY).toISOString().slice(0, 10);
      const money = { payment_method_id: 'pm_cash', amount: amount / 100, payment_date };
      const body = { ...money, order_ids: chosen.map(([id]) => id) };
      const { data } = await post<{ data: { id: string }[] }>('/payments/customers/ana/allocate', body);
      let left = amount;
      const parts = chosen.map(([id, order]): [string, number] => {
        const part = Math.min(left, order.total - order.paid);
        left -= part;
        order.paid += part;
        return [id, part];
      });
      payments.set(data[0]?.id ?? '', { amount, parts });
      account.balance -= amount;
    },
    async voidPayment() {
      const [id, payment] = pick(payments) ?? [];
      if (!id || !payment) return;
      await post(`/payments/${id}/void`, { void_reason: 'Bounced' }, false);
      for (const [orderId, part] of payment.parts) {
        const order = orders.get(orderId);
        if (order) order.paid -= part;
      }
      payments.delete(id);
      account.balance += payment.amount;
    },
    async issueNote() {
      const amount = 1 + below(20_000);
      const body = { customer_id: 'ana', amount: amount / 100, reason: 'goodwill' };
      notes.set((await post<{ id: string }>('/credit-notes', body)).id, { amount, left: amount });
      account.balance -= amount;
    },
    async applyNote() {
      const [id, note] = pick([...notes].filter(([, { left }]) => left > 0)) ?? [];
      const [order_id, order] = pick(openOrders()) ?? [];
      if (!note || !order) return;
      const amount = 1 + below(Math.min(note.left, order.total - order.paid));
      await post(`/credit-notes/${id}/apply`, { order_id, amount: amount / 100 });
      note.left -= amount;
      order.paid += amount;
    },
    async voidNote() {
      const [id, note] = pick([...notes].filter(([, { amount, left }]) => amount === left)) ?? [];
      if (!id || !note) return;
      await post(`/credit-notes/${id}/void`, { void_reason: 'Wrong customer' }, false);
      notes.delete(id);
      account.balance += note.amount;
    },
    async voidOrder() {
      const [id, order] = pick([...orders].filter(([, { paid }]) => paid === 0)) ?? [];
      if (!id || !order) return;
      await post(`/orders/${id}/void`, { void_reason: 'Never left' }, false);
      orders.delete(id);
      account.balance -= order.total;
    },
    async adjust() {
      const amount = 1 + below(9000);
      await post('/customers/ana/credit/adjust', { amount: amount / 100, description: 'Old debt' }, false);
      account.balance += amount;
      if (below(2) === 0) return;
      await check();
      const { recent_entries: entries } = await get<CreditAccount>('/customers/ana/credit');
      const entry = entries.find((each) => each.can_reverse && cents(each.debit_amount) === amount);
      await post(`/customers/ana/credit/reverse/${entry?.id}`, { description: 'Paid long ago' }, false);
      account.balance -= amount;
    },
  };

  for (let step = 0; step < 40; step += 1) {
    now += below(3 * DAY);
    shop.at(new Date(now).toISOString());
    if (below(4) === 0) await steps.order();
    else await pick(Object.values(steps))?.();
    await check();
  }
});
