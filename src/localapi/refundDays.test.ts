import { afterEach, beforeEach, expect, test } from 'vitest';

import type { PosSessionSummary } from '@/rules/records/PosSession';
import { dice } from '@/testing/dice';
import { openShift, sell, tenders } from '@/testing/register';
import { addCustomer, addProduct } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';

import { listCreditNotes } from './customers/creditNoteRecords';
import { createOrderReturn } from './orders/orderReturns';
import { createPosReturn } from './register/saleReturns';
import { getDashboardData } from './reports/dashboardData';

const HOUR = 3_600_000;
const DAY = 24 * HOUR;
const OWNER = { id: 'boss', permissions: ['*'] };
const STOCK = 10_000;

/** Prices and costs in centavos. */
const GOODS = {
  soap: { price: 1999, cost: 1201, holdsVat: true },
  milk: { price: 5050, cost: 3333, holdsVat: false },
};
type Product = keyof typeof GOODS;

interface Line {
  id: string;
  product: Product;
  qty: number;
  total: number;
  back: number;
  refunded: number;
}

/** A sale or an order as it should be. Money is in centavos. */
interface Sold {
  id: string;
  at: number;
  lines: Line[];
  total: number;
  /** What returns can still refund in cash, and what they can take off the account. */
  paid: number;
  owed: number;
  state: 'sold' | 'returned' | 'void';
}

let shop: Shop;
let shift: string;
beforeEach(async () => {
  shop = await openShop();
  await addCustomer(shop.db, 'ana');
  for (const [id, { price, cost, holdsVat }] of Object.entries(GOODS)) {
    const tax = { tax_class: holdsVat ? 'vatable' : 'vat_exempt', vat_rate: holdsVat ? 0.12 : 0 };
    await addProduct(shop.db, id, { onHand: STOCK, avgCost: cost, selling_price: price, ...tax });
  }
  await shop.db.run("INSERT INTO payment_methods (id, name, type) VALUES ('account', 'On account', 'account')");
  await shop.db.run("UPDATE discount_types SET id = 'senior' WHERE code = 'SC'");
  await shop.db.run("INSERT INTO discount_types (id, name, type, value) VALUES ('seven', 'Seven', 'percentage', 7)");
  shift = await openShift(shop);
});
afterEach(() => shop.close());

const businessDay = (at: number) => new Date(at + 8 * HOUR).toISOString().slice(0, 10);
const sum = (amounts: readonly number[]) => amounts.reduce((total, amount) => total + amount, 0);

/** What a discount takes off. For seniors that is the VAT and 20 % of the rest: two sevenths. */
function off(discount: string | null, amount: number, holdsVat = true): number {
  if (discount === 'seven') return Math.round((amount * 7) / 100);
  if (discount === 'senior') return Math.round(holdsVat ? (amount * 2) / 7 : amount / 5);
  return 0;
}

/** What a discount on everything takes off each line. */
function shares(discount: string | null, lines: readonly { net: number; holdsVat: boolean }[]): number[] {
  if (discount === 'senior') return lines.map(({ net, holdsVat }) => off(discount, net, holdsVat));
  const subtotal = sum(lines.map(({ net }) => net));
  const all = off(discount, subtotal);
  const rounded = lines.slice(0, -1).map(({ net }) => Math.round((all * net) / subtotal));
  return [...rounded, all - sum(rounded)];
}

test.each([1, 2, 3])('whatever is refunded, all books are right to the centavo (random days no. %d)', async (seed) => {
  const below = dice(seed * 7919);
  const pick = <T>(list: readonly T[]) => list[below(list.length)] as T;
  let now = Date.parse('2026-03-02T01:00:00.000Z');
  let [balance, drawer] = [0, 0];
  const stock = { soap: STOCK, milk: STOCK };
  const sales: Sold[] = [];
  const orders: Sold[] = [];
  const notes = new Map<string, { remaining: number; expiresAt: string | null }>();

  /** Up to three lines with discounts of their own, less a discount on them all. */
  function chooseGoods(discount: string | null) {
    const chosen = Array.from({ length: 1 + below(3) }, () => {
      const [product, qty, own] = [pick(['soap', 'milk'] as const), 1 + below(5), pick([null, 'seven', 'senior'])];
      const { price, holdsVat } = GOODS[product];
      const less = off(own, qty * price, holdsVat);
      return { product, qty, own, price, holdsVat, less, net: qty * price - less };
    });
    const share = shares(discount, chosen);
    const items = chosen.map(({ product, qty, own, price, less }) => ({
      product_id: product,
      quantity: qty,
      unit_price: price / 100,
      discount_type_id: own,
      discount_id_number: 'SC-1',
      discount_amount: less / 100,
    }));
    const totals = chosen.map(({ net }, index) => net - (share[index] ?? 0));
    return { chosen, items, totals, total: sum(totals) };
  }

  /** Adds what was sold to the books, with the ids that its lines have been given. */
  function enter(list: Sold[], id: string, rows: readonly { id: string }[], goods: Goods, charged: number) {
    const { chosen, totals, total } = goods;
    const lines = chosen.map(({ product, qty }, index): Line => {
      stock[product] -= qty;
      return { id: rows[index]?.id ?? '', product, qty, total: totals[index] ?? 0, back: 0, refunded: 0 };
    });
    const paid = total - charged;
    list.push({ id, at: now, lines, total, paid, owed: charged, state: 'sold' });
    balance += charged;
    drawer += paid;
  }
  type Goods = ReturnType<typeof chooseGoods>;

  /** Some of what is left, what it is worth, and what becomes of the books once it is back. */
  function chooseReturn({ lines }: Sold) {
    const items = lines
      .filter((line) => line.back < line.qty && below(3) > 0)
      .map((line) => {
        const quantity = 1 + below(line.qty - line.back);
        const isLast = quantity === line.qty - line.back;
        const rest = line.total - line.refunded;
        const refund = isLast ? rest : Math.min(rest, Math.round((line.total * quantity) / line.qty));
        const condition = pick(['good', 'opened', 'damaged', 'expired']);
        return { line, lineId: line.id, quantity, refund, condition, restock: pick([0, 1, 1] as const) };
      });
    const takeBack = () => {
      for (const { line, quantity, refund, condition, restock } of items) {
        line.back += quantity;
        line.refunded += refund;
        if (restock === 1 && ['good', 'opened'].includes(condition)) stock[line.product] += quantity;
      }
    };
    return { items, amount: sum(items.map(({ refund }) => refund)), takeBack };
  }

  function note(id: string | null, remaining: number, days?: number) {
    expect(id === null).toBe(remaining === 0);
    if (id !== null) notes.set(id, { remaining, expiresAt: days === undefined ? null : businessDay(now + days * DAY) });
  }

  const steps = {
    async sell() {
      const discount = pick([null, 'seven', 'senior']);
      const goods = chooseGoods(discount);
      const charged = below(goods.total + 1);
      const sale = await sell(shop, shift, {
        customer_id: 'ana',
        discount_type_id: discount,
        discount_id_number: 'SC-1',
        items: goods.items,
        payments: tenders({ account: charged / 100, pm_cash: (goods.total - charged) / 100 }),
      });
      enter(sales, sale.id, sale.items ?? [], goods, charged);
    },
    async order() {
      const goods = chooseGoods(null);
      const charged = below(goods.total);
      const payment = { payment_method_id: 'pm_cash', amount: (goods.total - charged) / 100 };
      const body = { customer_id: 'ana', items: goods.items, ...payment };
      const { data } = await shop.api.post<{ order: { id: string } }>('/orders/complete', body);
      const { id } = data.order;
      const lines = await shop.db.all<{ id: string }>('SELECT id FROM order_items WHERE order_id = ? ORDER BY rowid', [
        id,
      ]);
      enter(orders, id, lines, goods, charged);
    },
    async returnSale() {
      const sale = pick(sales.filter(({ state }) => state !== 'void'));
      const { items, amount, takeBack } = chooseReturn(sale);
      if (items.length === 0) return;
      const refundMethod = pick(['cash', 'account', 'credit_note'] as const);
      const days = pick([undefined, 0, 3]);
      const goods = { saleId: sale.id, items, reason: 'damaged', note: null, actor: OWNER };
      const made = createPosReturn(shop.db, { ...goods, refundMethod, creditNoteValidDays: days });
      if (refundMethod === 'account' && amount > sale.owed) {
        await expect(made).rejects.toThrow('more than this sale put on the customer’s account');
        return;
      }
      const { creditNoteId } = await made;
      takeBack();
      sale.state = 'returned';
      if (refundMethod === 'cash') drawer -= amount;
      else balance -= amount;
      if (refundMethod === 'account') sale.owed -= amount;
      note(creditNoteId, refundMethod === 'credit_note' ? amount : 0, days);
    },
    async returnOrder() {
      const order = pick(orders);
      const { items, amount, takeBack } = chooseReturn(order);
      if (items.length === 0) return;
      const creditAction = pick(['adjust_order', 'credit_note', 'refund', 'none']);
      const days = pick([undefined, 0, 3]);
      const goods = { orderId: order.id, items, reason: 'damaged', note: null, actor: OWNER };
      const made = createOrderReturn(shop.db, { ...goods, creditAction, creditNoteValidDays: days });
      if (creditAction === 'refund' && amount > order.paid) {
        await expect(made).rejects.toThrow('paid on this order');
        return;
      }
      const { creditNoteId } = await made;
      takeBack();
      if (creditAction === 'refund') {
        drawer -= amount;
        order.paid -= amount;
      }
      if (creditAction === 'credit_note' || creditAction === 'adjust_order') balance -= amount;
      if (creditAction === 'adjust_order') {
        const deducted = Math.min(amount, order.owed);
        order.owed -= deducted;
        note(creditNoteId, amount - deducted);
      } else note(creditNoteId, creditAction === 'credit_note' ? amount : 0, days);
    },
    async voidSale() {
      // The first one stays, so that there is always something to return.
      const sale = sales.slice(1).findLast(({ state }) => state === 'sold');
      if (!sale) return;
      await shop.api.post(`/pos/transactions/${sale.id}/void-request`, { void_reason: 'Rang up twice' });
      await shop.api.post(`/pos/transactions/${sale.id}/void-approve`);
      sale.state = 'void';
      balance -= sale.owed;
      drawer -= sale.paid;
      for (const { product, qty } of sale.lines) stock[product] += qty;
    },
  };

  async function check() {
    const [{ data: summary }, accounts, levels, listed, dashboard] = await Promise.all([
      shop.api.get<PosSessionSummary>(`/pos/sessions/${shift}/summary`),
      shop.db.all(
        'SELECT current_balance, (SELECT sum(debit - credit) FROM customer_ar_ledger) AS ledger FROM customers',
      ),
      shop.db.all('SELECT product_id, qty_on_hand FROM inventory ORDER BY product_id'),
      listCreditNotes(shop.db),
      getDashboardData(shop.db),
    ]);
    expect(accounts).toEqual([{ current_balance: balance, ledger: balance }]);
    expect(Math.round(summary.expected_cash * 100)).toBe(drawer);
    expect(levels).toEqual([
      { product_id: 'milk', qty_on_hand: stock.milk },
      { product_id: 'soap', qty_on_hand: stock.soap },
    ]);
    const today = businessDay(now);
    expect(
      new Map(listed.map(({ id, remaining, expiresAt, expired }) => [id, { remaining, expiresAt, expired }])),
    ).toEqual(
      new Map(
        [...notes].map(([id, each]) => [id, { ...each, expired: each.expiresAt !== null && each.expiresAt < today }]),
      ),
    );
    const sold = sales.filter(({ at, state }) => state !== 'void' && businessDay(at) === today);
    const salesToday = sum(sold.map(({ total }) => total));
    const cost = sum(sold.flatMap(({ lines }) => lines.map(({ product, qty }) => qty * GOODS[product].cost)));
    expect(dashboard).toMatchObject({
      cash: { salesToday },
      profit: { grossProfit: salesToday - cost },
      ar: { arTotal: Math.max(0, balance) },
      activity: { txnCount: sold.length },
      inventory: { stockValue: stock.soap * GOODS.soap.cost + stock.milk * GOODS.milk.cost },
    });
    expect(sum(Object.values(dashboard.ar.aging))).toBe(Math.max(0, balance));
  }

  await steps.sell();
  await steps.order();
  for (let step = 0; step < 50; step += 1) {
    now += below(9 * HOUR);
    shop.at(new Date(now).toISOString());
    await pick(Object.values(steps))();
    await check();
  }
});
