import { afterEach, beforeEach, expect, test } from 'vitest';

import { fetchDashboard } from '@/client/reports/dashboard';
import {
  fetchAgingInvoices,
  fetchBalanceRows,
  fetchDiscountReport,
  fetchExpenseRows,
  fetchSalesChart,
} from '@/client/reports/reportRows';
import {
  fetchAgingReport,
  fetchBalanceSummary,
  fetchExpenseReport,
  fetchSalesReport,
} from '@/client/reports/summaries';
import { insertRow } from '@/devicedb/rows';
import { dice } from '@/testing/dice';
import { closeShift, openShift, sell, tenders } from '@/testing/register';
import { addCustomer, addProduct } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';

import { fetchSalesPrintData } from './salesPrint';

const HOUR = 3_600_000;
const DAY = 24 * HOUR;
const FIRST_DAY = '2026-02-23';
const FIRST_MIDNIGHT = Date.parse(`${FIRST_DAY}T00:00:00+08:00`);
/** When things happen: around midnight in the shop, and in Greenwich. */
const TIMES = [0, 1, 7.5 * HOUR, 8 * HOUR - 1, 8 * HOUR, 20 * HOUR, DAY - 1];

let shop: Shop;
beforeEach(async () => {
  shop = await openShop({ at: new Date(FIRST_MIDNIGHT).toISOString() });
  await insertRow(shop.db, 'payment_methods', { id: 'account', name: 'On account', type: 'account' });
  await insertRow(shop.db, 'discount_types', { id: 'promo', name: 'Promo', type: 'percentage', value: 7 });
  for (const name of ['ana', 'ben']) await addCustomer(shop.db, name);
  await addProduct(shop.db, 'tea', { is_trackable: 0 });
});
afterEach(() => shop.close());

/** Money that came in or went out, in centavos. What was voided is gone. */
interface Flow {
  kind: 'register' | 'registerRefund' | 'collection' | 'orderRefund' | 'expense';
  /** Since the first day. */
  day: number;
  amount: number;
  /** What it put into the drawer of its shift. */
  cash: number;
  shift: string;
}

/** A sale or an order that stands. */
interface Sold {
  kind: 'sale' | 'order';
  day: number;
  customer: 'ana' | 'ben';
  amount: number;
  discount: number;
  /** Settled at the register, or since. */
  paid: number;
  /** Of that, money that could still go back. */
  money: number;
  /** Those that didn't come back. */
  lines: string[];
  hasReturns: boolean;
}

const cents = (pesos: number) => Math.round(pesos * 100);
const dayKey = (day: number) => new Date(Date.parse(FIRST_DAY) + day * DAY).toISOString().slice(0, 10);

function sum<Item>(items: Iterable<Item>, amountOf: (item: Item) => number): number {
  return [...items].reduce((total, item) => total + amountOf(item), 0);
}

test.each([1, 2, 3])('whatever a shop does, every report tells the same of it (days no. %d)', async (seed) => {
  const below = dice(seed);
  const pick = <Item>(items: Iterable<Item>): Item | undefined => {
    const all = [...items];
    return all[below(all.length || 1)];
  };
  const sold = new Map<string, Sold>();
  const flows = new Map<string, Flow>();
  const notes = new Map<string, { customer: Sold['customer']; left: number }>();
  const owed = { ana: 0, ben: 0 };
  let day = 0;
  let time = 0;
  let opening = 100_000;
  let shift = await openShift(shop, opening / 100);

  const pickSold = (fits: (each: Sold) => boolean) => pick([...sold].filter(([, each]) => fits(each))) ?? [];
  const add = (id: string, flow: Pick<Flow, 'kind' | 'amount' | 'cash'>, on = day) =>
    flows.set(id, { ...flow, day: on, shift });
  const drawer = () => opening + sum(flows.values(), (flow) => (flow.shift === shift ? flow.cash : 0));

  async function post<T>(url: string, body: object): Promise<T> {
    return (await shop.api.post<T>(url, body)).data;
  }
  /** Some goods, with a discount on some of them or on all. */
  function basket() {
    const items = Array.from({ length: 1 + below(3) }, () => ({
      product_id: 'tea',
      quantity: 1,
      price_override: true,
      unit_price: (500 + below(20_000)) / 100,
      discount_amount: below(3) === 0 ? (1 + below(400)) / 100 : 0,
    }));
    const subtotal = sum(items, (item) => cents(item.unit_price) - cents(item.discount_amount));
    const promo = below(3) === 0;
    const amount = promo ? subtotal - Math.round((subtotal * 7) / 100) : subtotal;
    const discount = sum(items, (item) => cents(item.unit_price)) - amount;
    return { amount, discount, body: { items, ...(promo && { discount_type_id: 'promo' }) } };
  }
  async function linesOf(table: string, document: string, id: string): Promise<string[]> {
    return (await shop.db.all<{ id: string }>(`SELECT id FROM ${table} WHERE ${document} = ?`, [id])).map(
      (row) => row.id,
    );
  }
  const back = { quantity_returned: 1, condition: 'good', is_restockable: true };

  const steps = {
    async sell() {
      const { amount, discount, body } = basket();
      const customer = below(2) === 0 ? 'ana' : 'ben';
      const charged = below(3) === 0 ? 1 + below(amount) : 0;
      const wallet = below(3) === 0 ? below(amount - charged + 1) : 0;
      const cash = amount - charged - wallet;
      const handed = { pm_cash: cash && cash + below(3) * 1234, pm_gcash: wallet, account: charged };
      const payments = tenders(
        Object.fromEntries(Object.entries(handed).map(([method, paid]) => [method, paid / 100])),
      );
      const { id, total_amount: total } = await sell(shop, shift, {
        ...body,
        payments,
        customer_id: charged > 0 ? customer : null,
      });
      expect(cents(total)).toBe(amount);
      const lines = await linesOf('pos_transaction_items', 'transaction_id', id);
      const paid = amount - charged;
      const sale = { kind: 'sale', day, customer, amount, discount, paid, money: paid, lines } as const;
      sold.set(id, { ...sale, lines, hasReturns: false });
      add(id, { kind: 'register', amount: paid, cash });
      owed[customer] += charged;
    },
    async returnSale() {
      const [id, sale] = pickSold(({ kind, lines }) => kind === 'sale' && lines.length > 0);
      if (!id || !sale) return;
      const items = [{ pos_transaction_item_id: sale.lines.pop(), ...back }];
      const url = `/pos/transactions/${id}/returns`;
      const { data } = await post<{ data: { id: string; total_return_value: number } }>(url, {
        reason: 'damaged',
        items,
      });
      const amount = cents(data.total_return_value);
      add(data.id, { kind: 'registerRefund', amount, cash: -amount });
      sale.hasReturns = true;
    },
    async voidSale() {
      const [id, sale] = pickSold(({ kind, hasReturns }) => kind === 'sale' && !hasReturns);
      if (!id || !sale) return;
      await post(`/pos/transactions/${id}/void-request`, { void_reason: 'Wrong customer' });
      await post(`/pos/transactions/${id}/void-approve`, {});
      owed[sale.customer] -= sale.amount - sale.paid;
      sold.delete(id);
      flows.delete(id);
    },
    async order() {
      const { amount, discount, body } = basket();
      const customer = below(2) === 0 ? 'ana' : 'ben';
      const { order } = await post<{ order: { id: string; total: number } }>('/orders/complete', {
        customer_id: customer,
        ...body,
      });
      expect(cents(order.total)).toBe(amount);
      const lines = await linesOf('order_items', 'order_id', order.id);
      sold.set(order.id, {
        kind: 'order',
        day,
        customer,
        amount,
        discount,
        paid: 0,
        money: 0,
        lines,
        hasReturns: false,
      });
      owed[customer] += amount;
    },
    async payOrder() {
      const [id, order] = pickSold(({ kind, paid, amount }) => kind === 'order' && paid < amount);
      if (!id || !order) return;
      const due = order.amount - order.paid;
      const amount = below(2) === 0 ? due : 1 + below(due);
      const method = below(2) === 0 ? 'pm_cash' : 'pm_gcash';
      const money = { payment_method_id: method, amount: amount / 100 };
      const { payment } = await post<{ payment: { id: string } }>(`/payments/orders/${id}/apply`, money);
      add(`${id} ${payment.id}`, { kind: 'collection', amount, cash: method === 'pm_cash' ? amount : 0 });
      order.paid += amount;
      order.money += amount;
      owed[order.customer] -= amount;
    },
    async voidPayment() {
      const [key, payment] = pick([...flows].filter(([, { kind }]) => kind === 'collection')) ?? [];
      const [orderId = '', id] = key?.split(' ') ?? [];
      const order = sold.get(orderId);
      if (!key || !payment || !order) return;
      await post(`/payments/${id}/void`, { void_reason: 'Bounced' });
      order.paid -= payment.amount;
      order.money -= payment.amount;
      owed[order.customer] += payment.amount;
      flows.delete(key);
    },
    async refundOrder() {
      const [id, order] = pickSold(
        ({ kind, lines, money, amount }) => kind === 'order' && lines.length > 0 && money === amount,
      );
      if (!id || !order) return;
      const items = [{ order_item_id: order.lines.pop(), ...back }];
      const { data } = await post<{ data: { id: string; total_return_value: number } }>(`/orders/${id}/returns`, {
        reason: 'damaged',
        credit_action: 'refund',
        items,
      });
      const amount = cents(data.total_return_value);
      add(data.id, { kind: 'orderRefund', amount, cash: -amount });
      order.money -= amount;
      order.hasReturns = true;
    },
    async voidOrder() {
      const [id, order] = pickSold(({ kind, paid, hasReturns }) => kind === 'order' && paid === 0 && !hasReturns);
      if (!id || !order) return;
      await post(`/orders/${id}/void`, { void_reason: 'Never left' });
      owed[order.customer] -= order.amount;
      sold.delete(id);
    },
    async giveCredit() {
      const customer = below(2) === 0 ? 'ana' : 'ben';
      const left = 1 + below(9000);
      const { id } = await post<{ id: string }>('/credit-notes', {
        customer_id: customer,
        amount: left / 100,
        reason: 'goodwill',
      });
      notes.set(id, { customer, left });
      owed[customer] -= left;
    },
    async useCredit() {
      const [id, note] = pick([...notes].filter(([, { left }]) => left > 0)) ?? [];
      const [orderId, order] = pickSold(
        ({ kind, customer, paid, amount }) => kind === 'order' && customer === note?.customer && paid < amount,
      );
      if (!id || !note || !orderId || !order) return;
      const amount = 1 + below(Math.min(note.left, order.amount - order.paid));
      await post(`/credit-notes/${id}/apply`, { order_id: orderId, amount: amount / 100 });
      note.left -= amount;
      order.paid += amount;
    },
    async spend() {
      const [amount, tax] = [1 + below(9000), below(100)];
      const fromTill = below(2) === 0;
      const dated = Math.max(0, day - below(3));
      const { id } = await post<{ id: string }>('/expenses', {
        description: 'Ice',
        amount: amount / 100,
        tax_amount: tax / 100,
        expense_date: dayKey(dated),
        ...(fromTill && { deducts_from_till: '1', pos_session_id: shift }),
      });
      add(id, { kind: 'expense', amount: amount + tax, cash: fromTill ? -amount - tax : 0 }, dated);
    },
    async voidExpense() {
      const [id] = pick([...flows].filter(([, { kind }]) => kind === 'expense')) ?? [];
      if (!id) return;
      await post(`/expenses/${id}/void-request`, { reason: 'Typed twice' });
      await shop.api.patch(`/expenses/${id}/void-approve`);
      flows.delete(id);
    },
    async changeShift() {
      const { summary } = await closeShift(shop, shift, Math.max(0, drawer()) / 100);
      expect(cents(summary.expected_cash)).toBe(drawer());
      opening = below(100_000);
      shift = await openShift(shop, opening / 100);
    },
  };

  /** What the model knows of these days. */
  function expected(from: number, to: number) {
    const within = <Item extends { day: number }>(items: Iterable<Item>) =>
      [...items].filter((item) => item.day >= from && item.day <= to);
    const flow = (kind: Flow['kind']) => sum(within(flows.values()), (each) => (each.kind === kind ? each.amount : 0));
    const documents = within(sold.values());
    const [register, registerRefund, collection, orderRefund, expense] = [
      flow('register'),
      flow('registerRefund'),
      flow('collection'),
      flow('orderRefund'),
      flow('expense'),
    ];
    return {
      gross: register + collection,
      register: register - registerRefund,
      collected: collection - orderRefund,
      revenue: register - registerRefund + collection - orderRefund,
      refunds: registerRefund + orderRefund,
      collection,
      expense,
      documents,
      orders: documents.filter(({ kind }) => kind === 'order'),
    };
  }

  async function checkPeriod() {
    const [a, b] = [below(day + 1), below(day + 1)];
    const known = expected(Math.min(a, b), Math.max(a, b));
    const { revenue, expense, documents, orders } = known;
    const period = { from: dayKey(Math.min(a, b)), to: dayKey(Math.max(a, b)) };
    const { from, to } = period;

    const sales = await fetchSalesReport(from, to);
    expect([sales.grossRevenue, sales.collected, sales.posRevenue, sales.arCollections].map(cents)).toEqual([
      known.gross,
      revenue,
      known.register,
      known.collected,
    ]);
    expect([sales.posSales, sales.invoices]).toEqual([documents.length - orders.length, orders.length]);
    expect(sum(sales.methods, ({ total }) => cents(total))).toBe(revenue);
    for (const grouping of ['weekly', 'monthly'] as const) {
      expect(sum(await fetchSalesChart(from, to, grouping), ({ total }) => cents(total))).toBe(revenue);
    }
    const points = await fetchSalesChart(from, to, 'daily');
    expect(sum(points, ({ total }) => cents(total))).toBe(revenue);
    for (const { period: key, total } of points) {
      const at = (Date.parse(key) - Date.parse(FIRST_DAY)) / DAY;
      expect(cents(total)).toBe(expected(at, at).revenue);
    }

    const paper = await fetchSalesPrintData(from, to);
    expect([paper.summary.revenue, paper.summary.netProfit, paper.summary.billed].map(cents)).toEqual([
      revenue,
      revenue - expense,
      sum(orders, ({ amount }) => amount),
    ]);
    expect([
      sum(paper.sales, ({ amount }) => cents(amount)),
      sum(paper.sales, ({ paid }) => cents(paid)),
      sum([...paper.returns, ...paper.orderReturns], ({ amount }) => cents(amount)),
      sum(paper.collections, ({ amount }) => cents(amount)),
    ]).toEqual([
      sum(documents, ({ amount }) => amount),
      sum(documents, ({ paid }) => paid),
      known.refunds,
      known.collection,
    ]);

    const spending = await fetchExpenseReport(from, to);
    const { rows: expenses } = await fetchExpenseRows({ ...period, perPage: 500 });
    const discounts = await fetchDiscountReport({ ...period, perPage: 500 });
    const discount = sum(documents, (each) => each.discount);
    expect([
      cents(spending.total),
      sum(spending.categories, ({ total }) => cents(total)),
      sum(expenses, ({ status, total }) => (status === 'voided' ? 0 : cents(total))),
      cents(discounts.summary.total),
      sum(discounts.rows, ({ amount }) => cents(amount)),
    ]).toEqual([expense, expense, expense, discount, discount]);
    return { outstanding: [sales.outstanding, paper.summary.outstanding] };
  }

  async function check() {
    const { outstanding } = await checkPeriod();
    const [aging, balances, documents, customers, dashboard, session] = await Promise.all([
      fetchAgingReport(),
      fetchBalanceSummary(),
      fetchAgingInvoices({ perPage: 500 }),
      fetchBalanceRows({ perPage: 500 }),
      fetchDashboard('7d'),
      shop.api.get<{ expected_cash: number }>(`/pos/sessions/${shift}/summary`),
    ]);
    const debts = sum(Object.values(owed), (balance) => Math.max(0, balance));
    expect([...outstanding, aging.total, balances.total, dashboard.outstandingAr].map(cents)).toEqual(
      Array.from({ length: 5 }, () => debts),
    );
    expect([
      sum(documents.rows, (each) => cents(each.outstanding)),
      sum(customers.rows, ({ total }) => cents(total)),
    ]).toEqual([debts, debts]);
    const week = expected(day - 6, day);
    expect([dashboard.revenue, dashboard.expenses, dashboard.profit].map(cents)).toEqual([
      week.revenue,
      week.expense,
      week.revenue - week.expense,
    ]);
    expect(cents(session.data.expected_cash)).toBe(drawer());
  }

  for (let step = 0; step < 80; step += 1) {
    time += below(3);
    if (time >= TIMES.length) {
      time = 0;
      day += 1 + below(2);
    }
    shop.at(new Date(FIRST_MIDNIGHT + day * DAY + (TIMES[time] ?? 0)).toISOString());
    await pick(Object.values(steps))?.();
    if (step % 4 === 3) await check();
  }
});
