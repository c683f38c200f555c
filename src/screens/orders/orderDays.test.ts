import { afterEach, beforeEach, expect, test } from 'vitest';

import { fetchCustomer } from '@/client/customers/customers';
import { fetchOrder, fetchOrders } from '@/client/orders/orders';
import { fetchReturnable } from '@/client/orders/returns';
import { insertRow } from '@/devicedb/rows';
import { deliveryReceiptModel } from '@/printing/deliveryReceipt';
import { setActiveMode } from '@/rules/activeMode';
import { dice } from '@/testing/dice';
import { fullDisk } from '@/testing/fullDisk';
import { addCustomer, addLot, addProduct } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';
import { addStaff } from '@/testing/staff';

import { orderTotals } from './detail/orderRules';

const STOCK = { soap: 500, rice: 300.5, milk: 400 };

let shop: Shop;
beforeEach(async () => {
  setActiveMode('offline');
  shop = await openShop();
  await addCustomer(shop.db, 'ana');
  await addProduct(shop.db, 'soap', { onHand: STOCK.soap, vat_rate: 0.12, purchase_pack_size: 12 });
  await addProduct(shop.db, 'rice', { onHand: STOCK.rice, tax_class: 'vat_exempt' });
  await addProduct(shop.db, 'milk', { onHand: STOCK.milk, vat_rate: 0.12, track_batches: 1 });
  await addLot(shop.db, 'late', 'milk', 380, { expiry_date: '2026-05-01' });
  await addLot(shop.db, 'soon', 'milk', 20, { expiry_date: '2026-04-01' });
  await addProduct(shop.db, 'delivery', { is_trackable: 0 });
  await insertRow(shop.db, 'discount_types', { id: 'tenth', name: 'Loyal', code: 'L', type: 'percentage', value: 10 });
});
afterEach(async () => {
  setActiveMode(null);
  await shop.close();
});

/** A line as it should be. Money is in centavos. */
interface Line {
  goods: 'soap' | 'rice' | 'milk' | 'delivery';
  quantity: number;
  pack: number;
  gross: number;
  /** What was paid for it, and how much of that came back. */
  net: number;
  returned: number;
  refunded: number;
}

interface Order {
  status: 'pending' | 'confirmed' | 'cancelled';
  lines: Line[];
  total: number;
  /** With what returns took off. */
  paid: number;
  /** Requested by a clerk. */
  request: { id: string; line: Line; quantity: number } | null;
}

const cents = (amount: number) => Math.round(amount * 100);
const printed = (text: string) => cents(Number(text.replace(/[₱,]/g, '')));
const sum = (amounts: number[]) => amounts.reduce((total, amount) => total + amount, 0);

/** What its page, its paper and the list say about an order. */
async function told(id: string) {
  const [order, paper] = await Promise.all([fetchOrder(id), deliveryReceiptModel(id, null)]);
  const totals = new Map(paper.totals.map(({ label, value }) => [label, printed(value)]));
  return {
    status: order.status,
    totals: [cents(order.total), totals.get('Total'), sum(order.items.map(({ total }) => cents(total)))],
    leadsTo: sum(orderTotals(order).map(({ l, v }) => (l === 'Tax' ? 0 : cents(v)))),
    due: [cents(order.due), totals.get('Balance Due') ?? 0],
    gross: [totals.get('Subtotal'), sum(paper.items.map(({ gross, total }) => printed(gross || total)))],
    returned: order.items.map((item) => item.returned),
    refunded: -printed(paper.returnsTotal || '-0'),
  };
}

function expected({ status, lines, total, paid }: Order): Awaited<ReturnType<typeof told>> {
  const due = status === 'cancelled' ? 0 : total - paid;
  const gross = sum(lines.map((line) => line.gross));
  return {
    status,
    totals: [total, total, total],
    leadsTo: total,
    due: [due, due],
    gross: [gross, gross],
    returned: lines.map(({ returned }) => returned),
    refunded: sum(lines.map(({ refunded }) => refunded)),
  };
}

function isWhole({ paid, request, lines }: Order): boolean {
  return paid === 0 && request === null && lines.every(({ returned }) => returned === 0);
}

function paymentStatus({ status, total, paid }: Order): string {
  if (status !== 'confirmed') return 'unpaid';
  if (paid >= total) return 'paid';
  return paid > 0 ? 'partial' : 'unpaid';
}

test.each([1, 2, 3])('pages, papers and stock agree on orders, whatever happens (random days no. %d)', async (seed) => {
  const below = dice(seed * 7919);
  const pick = <T>(list: readonly T[]): T | undefined => list[below(list.length || 1)];
  const clerk = await addStaff(shop.db, 'Cora', ['orders.read', 'orders.return']);
  const disk = fullDisk(shop.db);
  const orders = new Map<string, Order>();
  let balance = 0;

  let lastKey = 0;
  async function write<T>(method: 'post' | 'put' | 'patch' | 'delete', url: string, data = {}): Promise<T> {
    lastKey += 1;
    const headers = { 'Idempotency-Key': `${lastKey}` };
    return (await disk.write(() => shop.api.request<T>({ method, url, data, headers }))).data;
  }
  const those = (status: Order['status'], also: (order: Order) => boolean = () => true) =>
    [...orders].filter(([, order]) => order.status === status && also(order));

  /** How much of a product is on orders in one state, less what was returned. */
  const held = (goods: string, status: Order['status']) =>
    sum(
      those(status).flatMap(([, { lines }]) =>
        lines.map((line) => (line.goods === goods ? (line.quantity - line.returned) * line.pack : 0)),
      ),
    );

  async function check() {
    for (const [id, order] of orders) expect(await told(id)).toEqual(expected(order));
    const list = await fetchOrders({ status: '', search: '', from: '', to: '', page: 1 });
    const listed = list.rows.map((row) => [row.id, row.status, cents(row.total), row.paymentStatus]);
    const all = [...orders].map(([id, order]) => [id, order.status, order.total, paymentStatus(order)]);
    expect(listed.toReversed()).toEqual(all);
    expect(cents((await fetchCustomer('ana')).balance)).toBe(balance);
    const { data: levels } = await shop.api.get<{ data: { product_id: string; qty_on_hand: number }[] }>('/inventory');
    const { data: register } = await shop.api.get<{ data: { id: string; total_stock: number }[] }>(
      '/pos/products/sync',
    );
    for (const [goods, start] of Object.entries(STOCK)) {
      const onHand = start - held(goods, 'confirmed');
      expect(levels.data.find((row) => row.product_id === goods)?.qty_on_hand).toBe(onHand);
      expect(register.data.find((row) => row.id === goods)?.total_stock).toBe(onHand - held(goods, 'pending'));
    }
  }

  /** What is requested, and the expected result. */
  function newItem() {
    const goods = pick(['soap', 'rice', 'milk', 'delivery'] as const) ?? 'soap';
    const pack = goods === 'soap' && below(2) === 0 ? 12 : 1;
    const quantity = goods === 'rice' ? (1 + below(20)) / 4 : 1 + below(3);
    const price = 1 + below(20_000);
    const gross = Math.round(quantity * price);
    const percent = below(3) === 0 ? below(101) : 0;
    const off = percent > 0 ? Math.round((gross * percent) / 100) : below(2) * below(gross + 1);
    const discount =
      percent > 0
        ? { discount_type: 'percentage', discount_pct: percent / 100 }
        : { discount_type: 'fixed_amount', discount_value: off / 100 };
    const unit = { sell_uom: pack > 1 ? 'pack' : 'base', unit_price: price / 100 };
    const line: Line = { goods, quantity, pack, gross, net: gross - off, returned: 0, refunded: 0 };
    return { line, item: { product_id: goods, quantity, ...unit, ...discount } };
  }

  function comeBack(order: Order, line: Line, quantity: number) {
    const rest = line.net - line.refunded;
    line.returned += quantity;
    const isAll = line.returned === line.quantity;
    const value = isAll ? rest : Math.min(rest, Math.round((line.net * quantity) / line.quantity));
    line.refunded += value;
    order.paid += Math.min(value, order.total - order.paid);
    balance -= value;
  }

  async function giveBack(isClerk: boolean) {
    const [id, order] = pick(those('confirmed', ({ request }) => request === null)) ?? [];
    if (!id || !order) return;
    const chosen = pick(await fetchReturnable({ kind: 'order', id, label: '' }));
    const { items } = await fetchOrder(id);
    const line = order.lines[items.findIndex((item) => item.id === chosen?.id)];
    if (!chosen || !line) return;
    const quantity = below(2) === 0 ? chosen.returnable : Math.min(chosen.returnable, (1 + below(8)) / 4);
    const item = { order_item_id: chosen.id, quantity_returned: quantity, condition: 'good', is_restockable: true };
    const body = { reason: 'damaged', credit_action: 'account_credit', items: [item] };
    if (isClerk) shop.as(clerk);
    const { data } = await write<{ data: { id: string } }>('post', `/orders/${id}/returns`, body);
    shop.as('owner');
    if (isClerk) order.request = { id: data.id, line, quantity };
    else comeBack(order, line, quantity);
  }

  const steps = {
    async hold() {
      const items = Array.from({ length: 1 + below(4) }, newItem);
      const lines = items.map(({ line }) => line);
      const body = { customer_id: 'ana', items: items.map(({ item }) => item) };
      const { id } = await write<{ id: string }>('post', '/orders', body);
      orders.set(id, { status: 'pending', lines, total: sum(lines.map(({ net }) => net)), paid: 0, request: null });
    },
    async sell() {
      const items = Array.from({ length: 1 + below(4) }, newItem);
      const subtotal = sum(items.map(({ line }) => line.net));
      const body = { customer_id: 'ana', discount_type_id: 'tenth', items: items.map(({ item }) => item) };
      const { order } = await write<{ order: { id: string } }>('post', '/orders/complete', body);
      // It is up to the order which line gets the last centavo of the discount.
      const sold = await fetchOrder(order.id);
      const lines = items.map(({ line }, index) => Object.assign(line, { net: cents(sold.items[index]?.total ?? 0) }));
      const total = subtotal - Math.round(subtotal / 10);
      orders.set(order.id, { status: 'confirmed', lines, total, paid: 0, request: null });
      balance += total;
    },
    async confirm() {
      const [id, order] = pick(those('pending')) ?? [];
      if (!order) return;
      await write('put', `/orders/${id}/status`, { status: 'confirmed' });
      order.status = 'confirmed';
      balance += order.total;
    },
    async cancel() {
      const [id, order] = pick(those('pending')) ?? [];
      if (!order) return;
      await write('put', `/orders/${id}/status`, { status: 'cancelled' });
      order.status = 'cancelled';
    },
    async remove() {
      const [id] = pick(those('pending')) ?? [];
      if (!id) return;
      await write('delete', `/orders/${id}`);
      orders.delete(id);
    },
    async pay() {
      const [id, order] = pick(those('confirmed', ({ total, paid }) => total > paid)) ?? [];
      if (!order) return;
      const amount = 1 + below(order.total - order.paid);
      const money = { payment_method_id: 'pm_cash', amount: amount / 100 };
      await write('post', '/payments/customers/ana/allocate', { ...money, order_ids: [id] });
      order.paid += amount;
      balance -= amount;
    },
    takeBack: () => giveBack(false),
    askBack: () => giveBack(true),
    async review() {
      const [id, order] = pick(those('confirmed', ({ request }) => request !== null)) ?? [];
      if (!order?.request) return;
      const { id: returnId, line, quantity } = order.request;
      const verdict = below(3) > 0 ? 'approve' : 'reject';
      await write('patch', `/orders/${id}/returns/${returnId}/${verdict}`, { rejection_reason: 'Opened' });
      order.request = null;
      if (verdict === 'approve') comeBack(order, line, quantity);
    },
    async void() {
      const [id, order] = pick(those('confirmed', isWhole)) ?? [];
      if (!order) return;
      await write('post', `/orders/${id}/void`, { void_reason: 'Never left' });
      order.status = 'cancelled';
      balance -= order.total;
    },
  };

  for (let step = 0; step < 30; step += 1) {
    await pick(Object.values(steps))?.();
    await check();
  }
});
