import { afterEach, beforeEach, expect, test } from 'vitest';

import type { ReturnableLine } from '@/rules/records/ReturnRecord';
import { openShift, sell, tenders } from '@/testing/register';
import { addCustomer, addLot, addProduct } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';

const PAYMENTS = tenders({ pm_cash: 1000 });

let shop: Shop;
let shift: string;
beforeEach(async () => {
  shop = await openShop();
  await addProduct(shop.db, 'syrup', { onHand: 14, track_batches: 1, selling_price: 100 });
  await addLot(shop.db, 'soon', 'syrup', 10, { expiry_date: '2026-03-31' });
  await addLot(shop.db, 'late', 'syrup', 4, { expiry_date: '2026-12-31' });
  await addCustomer(shop.db, 'ana');
  shift = await openShift(shop);
});
afterEach(() => shop.close());

function item(quantity: number, lot: string | null) {
  return { product_id: 'syrup', quantity, unit_price: 1, product_batch_id: lot };
}

async function left() {
  const lots = await shop.db.all<{ id: string; qty: number }>('SELECT id, qty_remaining AS qty FROM product_batches');
  return Object.fromEntries(lots.map(({ id, qty }) => [id, qty]));
}

/** Both ways give the address of what was sold. */
const WAYS = {
  sale: async (items: object[]) => `/pos/transactions/${(await sell(shop, shift, { items, payments: PAYMENTS })).id}`,
  draft: async (items: object[]) => {
    const { data } = await shop.api.post<{ id: string }>('/orders', { customer_id: 'ana', items });
    await shop.api.put(`/orders/${data.id}/status`, { status: 'confirmed' });
    return `/orders/${data.id}`;
  },
  order: async (items: object[]) => {
    const body = { customer_id: 'ana', items };
    const { data } = await shop.api.post<{ order: { id: string } }>('/orders/complete', body);
    return `/orders/${data.order.id}`;
  },
};

test.each(['sale', 'draft', 'order'] as const)(
  'the chosen lot of a line goes out first, and each line comes back to its own lots (%s)',
  async (way) => {
    const url = await WAYS[way]([item(5, 'late'), item(1, null)]);
    expect(await left()).toEqual({ soon: 8, late: 0 });
    const { data } = await shop.api.get<{ data: ReturnableLine[] }>(`${url}/returnable-items`);
    expect(data.data.map(({ batch }) => batch?.lot_number)).toEqual(['late, soon', 'soon']);
    const giveBack = (line: number, quantity: number) => {
      const id = data.data[line]?.id;
      const good = { quantity_returned: quantity, condition: 'good', is_restockable: true };
      const items = [{ order_item_id: id, pos_transaction_item_id: id, ...good }];
      return shop.api.post(`${url}/returns`, { reason: 'wrong_item', items });
    };
    await giveBack(1, 1);
    expect(await left()).toEqual({ soon: 9, late: 0 });
    await giveBack(0, 3);
    expect(await left()).toEqual({ soon: 9, late: 3 });
    await giveBack(0, 2);
    expect(await left()).toEqual({ soon: 10, late: 4 });
  },
);

test.each(['sale', 'draft', 'order'] as const)(
  'a line names the lots that it took, also if the line before it emptied the chosen one (%s)',
  async (way) => {
    const url = await WAYS[way]([item(4, 'late'), item(2, 'late'), item(1, 'soon')]);
    const { data } = await shop.api.get<{ data: ReturnableLine[] }>(`${url}/returnable-items`);
    expect(data.data.map(({ batch }) => batch?.lot_number)).toEqual(['late', 'soon', 'soon']);
  },
);

test.each([
  ['was recalled', () => shop.api.post('/distribution/recall/late', { recall_notes: 'Glass in a bottle' })],
  ['has expired', () => shop.db.run("UPDATE product_batches SET expiry_date = '2026-03-01' WHERE id = 'late'")],
])('the register refuses a lot that %s in the cart, and an order takes another one', async (reason, spoil) => {
  await spoil();
  const items = [item(2, 'late')];
  const message = `Lot late of syrup ${reason}. Choose another lot in the cart.`;
  const refused = { response: { status: 422, data: { message } } };
  await expect(shop.api.post('/pos/quote', { items })).rejects.toMatchObject(refused);
  await expect(sell(shop, shift, { items, payments: PAYMENTS })).rejects.toMatchObject(refused);
  const sold = await WAYS.draft(items);
  const { data } = await shop.api.get<{ data: ReturnableLine[] }>(`${sold}/returnable-items`);
  expect(data.data[0]?.batch).toEqual({ lot_number: 'soon' });
  expect(await left()).toEqual({ soon: 8, late: 4 });

  await shop.db.run("DELETE FROM product_batches WHERE id = 'soon'");
  await shop.db.run('UPDATE inventory SET qty_on_hand = 4');
  await sell(shop, shift, { items, payments: PAYMENTS, offline: true });
  expect(await left()).toEqual({ late: 2 });
});
