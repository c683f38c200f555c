import { afterEach, beforeEach, expect, test } from 'vitest';

import { phDayKey } from '@/rules/businessTime';
import type { ReturnableLine } from '@/rules/records/ReturnRecord';
import { dice } from '@/testing/dice';
import { openShift, tenders } from '@/testing/register';
import { addCustomer, addLot, addProduct } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';

import { summarizeBatch } from './distributionSummary';
import { fetchBatchTrace } from './distributionTrace';

const DAY = 86_400_000;
const START = Date.parse('2026-03-02T09:00:00+08:00');
/** Their last days, in the order of sale. */
const LOTS = new Map([
  ['A', '2026-03-04'],
  ['B', '2026-03-08'],
  ['C', '2026-03-14'],
  ['D', '2099-12-31'],
]);

const SHORTAGE = /^(Insufficient stock|Not enough)/;

interface Part {
  lot: string;
  qty: number;
}

/** A line of a sale or an order. */
interface Line {
  chosen: string | null;
  qty: number;
  /** What was handed over and has not come back. */
  parts: Part[];
}

interface Sold {
  url: string;
  buyer: string;
  lines: Line[];
  isReturned?: boolean;
}

let shop: Shop;
beforeEach(async () => {
  shop = await openShop();
  await addProduct(shop.db, 'syrup', { onHand: 200, track_batches: 1, selling_price: 100 });
  for (const [lot, expiry] of LOTS) await addLot(shop.db, lot, 'syrup', 50, { expiry_date: expiry });
  for (const name of ['Ana', 'Ben']) await addCustomer(shop.db, name);
});
afterEach(() => shop.close());

function items(lines: readonly Line[]) {
  return lines.map(({ chosen, qty }) => {
    return { product_id: 'syrup', quantity: qty, unit_price: 1, product_batch_id: chosen };
  });
}

test.each([1, 2, 3, 4])('lots leave and return as they were handed over (random days no. %d)', async (seed) => {
  const below = dice(seed * 7919);
  const pick = <T>(list: readonly T[]): T | undefined => list[below(list.length || 1)];
  const shift = await openShift(shop);
  const shelf = new Map([...LOTS.keys()].map((lot) => [lot, 50]));
  const recalled = new Set<string>();
  /** By lot, everybody who ever received any of it, with what they still have. */
  const buyers = new Map([...LOTS.keys()].map((lot) => [lot, new Map<string, number>()]));
  const sold: Sold[] = [];
  let drafts: Sold[] = [];
  let now = START;
  let done = 0;

  const sells = (lot: string) => !recalled.has(lot) && phDayKey(now) <= (LOTS.get(lot) ?? '');
  const move = (buyer: string, { lot, qty }: Part) => {
    shelf.set(lot, (shelf.get(lot) ?? 0) - qty);
    buyers.get(lot)?.set(buyer, (buyers.get(lot)?.get(buyer) ?? 0) + qty);
  };
  /** The chosen lot first, then those that expire first. */
  const handOver = ({ url, buyer, lines }: Sold) => {
    for (const line of lines) {
      const lots = [...LOTS.keys()].filter(sells);
      let rest = line.qty;
      for (const lot of [...lots.filter((name) => name === line.chosen), ...lots]) {
        const qty = Math.min(rest, shelf.get(lot) ?? 0);
        if (qty === 0) continue;
        rest -= qty;
        line.parts.push({ lot, qty });
        move(buyer, { lot, qty });
      }
    }
    sold.push({ url, buyer, lines });
  };
  const newLines = (): Line[] =>
    (below(4) === 0 ? [null] : [...LOTS.keys()].slice(below(4)).slice(0, 2)).map((chosen) => ({
      chosen,
      qty: 1 + below(9),
      parts: [],
    }));
  const post = async <T>(url: string, body: object = {}) => (await shop.api.post<T>(url, body)).data;

  const steps = [
    async () => {
      const [buyer, lines] = [pick(['Cora', 'Dindo']) ?? '', newLines()];
      const sale = {
        session_id: shift,
        customer_name: buyer,
        items: items(lines),
        payments: tenders({ pm_cash: 100 }),
      };
      const spoiled = lines.some(({ chosen }) => chosen !== null && !sells(chosen));
      const selling = post<{ id: string }>('/pos/transactions', sale);
      if (spoiled) await expect(selling).rejects.toThrow();
      else handOver({ url: `/pos/transactions/${(await selling).id}`, buyer, lines });
    },
    async () => {
      const [buyer, lines] = [pick(['Ana', 'Ben']) ?? '', newLines()];
      const { order } = await post<{ order: { id: string } }>('/orders/complete', {
        customer_id: buyer,
        items: items(lines),
      });
      handOver({ url: `/orders/${order.id}`, buyer, lines });
    },
    async () => {
      const [buyer, lines] = [pick(['Ana', 'Ben']) ?? '', newLines()];
      const { id } = await post<{ id: string }>('/orders', { customer_id: buyer, items: items(lines) });
      drafts.push({ url: `/orders/${id}`, buyer, lines });
    },
    async () => {
      const draft = pick(drafts);
      if (!draft) return;
      await shop.api.put(`${draft.url}/status`, { status: 'confirmed' });
      drafts = drafts.filter((other) => other !== draft);
      handOver(draft);
    },
    async () => {
      const sale = pick(sold);
      if (!sale) return;
      const { data: lines } = (await shop.api.get<{ data: ReturnableLine[] }>(`${sale.url}/returnable-items`)).data;
      const index = below(lines.length || 1);
      const { id, returnable_quantity: left = 0 } = lines[index] ?? {};
      if (left === 0) return;
      let quantity = 1 + below(left);
      const good = { quantity_returned: quantity, condition: 'good', is_restockable: true };
      const ids = { pos_transaction_item_id: id, order_item_id: id };
      await post(`${sale.url}/returns`, { reason: 'wrong_item', items: [{ ...ids, ...good }] });
      sale.isReturned = true;
      for (const part of sale.lines[index]?.parts ?? []) {
        const qty = Math.min(part.qty, quantity);
        part.qty -= qty;
        quantity -= qty;
        move(sale.buyer, { lot: part.lot, qty: -qty });
      }
    },
    async () => {
      const sale = pick(sold.filter(({ isReturned }) => !isReturned));
      if (!sale) return;
      if (sale.url.startsWith('/pos')) {
        await post(`${sale.url}/void-request`, { void_reason: 'Rang up twice' });
        await post(`${sale.url}/void-approve`);
      } else await post(`${sale.url}/void`, { void_reason: 'Rang up twice' });
      sold.splice(sold.indexOf(sale), 1);
      for (const { lot, qty } of sale.lines.flatMap(({ parts }) => parts)) move(sale.buyer, { lot, qty: -qty });
    },
    async () => {
      const lot = pick(['A', 'B', 'C']) ?? '';
      if (below(6) > 0 || recalled.has(lot)) return;
      await post(`/distribution/recall/${lot}`, { recall_notes: 'Glass in a bottle' });
      recalled.add(lot);
    },
    async () => {
      now += DAY / 4;
      shop.at(new Date(now).toISOString());
    },
  ];
  for (let step = 0; step < 80; step += 1) {
    await pick(steps)?.().then(
      () => (done += 1),
      (error: unknown) => expect(error).toHaveProperty('response.data.message', expect.stringMatching(SHORTAGE)),
    );
    for (const [lot, left] of shelf) {
      const trace = await fetchBatchTrace(lot);
      const called = new Map(summarizeBatch(trace).recipients.map(({ name, qty }) => [name, qty]));
      expect([lot, trace.remaining, called]).toEqual([lot, left, buyers.get(lot)]);
    }
  }
  expect(done).toBeGreaterThan(50);
});
