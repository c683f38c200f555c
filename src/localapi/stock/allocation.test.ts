import { afterEach, beforeEach, expect, test } from 'vitest';

import { insertRow } from '@/devicedb/rows';
import { addOrder } from '@/testing/documents';
import { addCustomer, addDraft, addLot, addProduct } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';

import { allocateFefo, dispensePicksTx, pickGoods, restockForReferenceTx, restockQtyTx } from './allocation';
import { availableQty } from './availability';
import { ensureBatchTx } from './lots';

const NOW = '2026-03-02T01:00:00.000Z';
const SALE = { referenceType: 'pos_transaction', referenceId: 's1', note: 'SI-000001', at: NOW } as const;

let shop: Shop;
beforeEach(async () => {
  shop = await openShop({ at: NOW });
});
afterEach(() => shop.close());

function sell(productId: string, baseQty: number, options = {}) {
  const document = { ...SALE, ...options };
  return shop.db.transaction(async (tx) => {
    const picks = await pickGoods(tx, [{ productId, baseQty }], { at: document.at, draftId: document.referenceId });
    await dispensePicksTx(tx, picks, document);
  });
}

function addSale() {
  const sale = { id: 's1', transaction_no: 'SI-000001', transacted_at: NOW, created_at: NOW };
  return insertRow(shop.db, 'pos_transactions', sale);
}

function giveBack(returnId: string, baseQty: number, passed: number) {
  return shop.db.transaction(async (tx) => {
    const money = { reason: 'other', refund_method: 'cash', refund_amount: 0 };
    await insertRow(tx, 'pos_returns', { id: returnId, sale_id: 's1', ...money, created_at: NOW });
    await restockQtyTx(tx, {
      ...SALE,
      productId: 'syrup',
      baseQty,
      passed,
      returnReferenceType: 'pos_return',
      returnReferenceId: returnId,
    });
  });
}

function movements() {
  return shop.db.all('SELECT batch_id AS lot, qty FROM inventory_transactions ORDER BY rowid');
}

async function lots() {
  const rows = await shop.db.all<{ id: string; qty: number }>('SELECT id, qty_remaining AS qty FROM product_batches');
  return Object.fromEntries(rows.map((row) => [row.id, row.qty]));
}

/** 4 that sell, 3 that expired yesterday, and 3 outside lots. */
async function addSyrup() {
  await addProduct(shop.db, 'syrup', { onHand: 10, track_batches: 1 });
  await addLot(shop.db, 'A', 'syrup', 4, { expiry_date: '2026-03-02' });
  await addLot(shop.db, 'B', 'syrup', 3, { expiry_date: '2026-03-01' });
}

test('lots are sold by expiry, then by the day they arrived, and those without an expiry last', async () => {
  await addProduct(shop.db, 'syrup', { onHand: 5, track_batches: 1 });
  await addLot(shop.db, 'none', 'syrup', 1, { received_at: '2026-01-01' });
  await addLot(shop.db, 'april, new', 'syrup', 1, { expiry_date: '2026-04-30', received_at: '2026-02-02' });
  await addLot(shop.db, 'april, old', 'syrup', 1, { expiry_date: '2026-04-30', received_at: '2026-02-01' });
  await addLot(shop.db, 'march', 'syrup', 1, { expiry_date: '2026-03-31', received_at: '2026-02-03' });
  await addLot(shop.db, 'recalled', 'syrup', 1, { expiry_date: '2026-03-05', is_active: 0 });
  const parts = await allocateFefo(shop.db, 'syrup', 3.5);
  expect(parts).toEqual([
    { batchId: 'march', qty: 1 },
    { batchId: 'april, old', qty: 1 },
    { batchId: 'april, new', qty: 1 },
    { batchId: 'none', qty: 0.5 },
  ]);
});

test('expired lots can’t be sold, and don’t count as stock outside of lots', async () => {
  await addSyrup();
  expect(await availableQty(shop.db, 'syrup')).toBe(7);
  expect(await availableQty(shop.db, 'syrup', { today: '2026-03-03' })).toBe(3);
  await expect(allocateFefo(shop.db, 'syrup', 8)).rejects.toMatchObject({ available: 7, requested: 8 });
  expect(await allocateFefo(shop.db, 'syrup', 8, { allowOversell: true })).toEqual([
    { batchId: 'A', qty: 4 },
    { batchId: null, qty: 3 },
    { batchId: null, qty: 1 },
  ]);
});

test('what has expired is judged by the day of the sale', async () => {
  await addSyrup();
  await sell('syrup', 7, { at: '2026-03-01T01:00:00.000Z' });
  expect(await movements()).toEqual([
    { lot: 'B', qty: -3 },
    { lot: 'A', qty: -4 },
  ]);
});

test.each([0, 600])(
  'beside %d cancelled orders, pending ones reserve goods against others alone',
  async (cancelled) => {
    await addCustomer(shop.db, 'Ana');
    for (let no = 0; no < cancelled; no += 1) await addOrder(shop.db, `${no}`, NOW, 0, { status: 'cancelled' });
    await addProduct(shop.db, 'soap', { onHand: 30 });
    await addDraft(shop.db, 'o1', 'soap', 2, 12);
    await addDraft(shop.db, 'o2', 'soap', 1);
    expect(await availableQty(shop.db, 'soap')).toBe(5);
    expect(await availableQty(shop.db, 'soap', { excludeOrderId: 'o1' })).toBe(29);
    await expect(sell('soap', 6)).rejects.toThrow('Insufficient stock for soap: have 5, need 6');
    await sell('soap', 29, { referenceType: 'order', referenceId: 'o1' });
  },
);

test('goods that are left after overselling are also reserved for pending orders', async () => {
  await addProduct(shop.db, 'syrup', { onHand: 3, track_batches: 1 });
  await addLot(shop.db, 'A', 'syrup', 5);
  await addDraft(shop.db, 'o1', 'syrup', 2);
  expect(await availableQty(shop.db, 'syrup')).toBe(1);
  await expect(sell('syrup', 2)).rejects.toThrow('have 1, need 2');
});

test.each([
  ['with less than nothing on hand', { onHand: -2 }, 'have 0, need 4'],
  ['with lots that hold more than is on hand', { onHand: 3, track_batches: 1 }, 'have 3, need 4'],
])('a product %s refuses a sale', async (_name, product, message) => {
  await addProduct(shop.db, 'soap', product);
  await addLot(shop.db, 'S1', 'soap', 2);
  await addLot(shop.db, 'S2', 'soap', 3);
  await expect(sell('soap', 4)).rejects.toThrow(message);
});

test('a void puts every quantity back into its lot, even a recalled one', async () => {
  await addSyrup();
  await sell('syrup', 6);
  await shop.db.run('UPDATE product_batches SET is_active = 0');
  await shop.db.transaction((tx) =>
    restockForReferenceTx(tx, { ...SALE, returnType: 'sale_return', returnReferenceType: 'pos_void' }),
  );
  expect(await lots()).toEqual({ A: 4, B: 3 });
  expect(await movements()).toEqual([
    { lot: 'A', qty: -4 },
    { lot: null, qty: -2 },
    { lot: 'A', qty: 4 },
    { lot: null, qty: 2 },
  ]);
});

test('goods of a product that has stopped tracking lots come back outside them', async () => {
  await addSyrup();
  await addSale();
  await sell('syrup', 6);
  await shop.db.run('UPDATE products SET track_batches = 0');
  await giveBack('r1', 1, 0);
  await shop.db.transaction((tx) =>
    restockForReferenceTx(tx, { ...SALE, returnType: 'sale_return', returnReferenceType: 'pos_void' }),
  );
  expect(await lots()).toEqual({ A: 0, B: 3 });
});

test('returns refill each lot up to what the sale took from it, and the rest is booked outside of lots', async () => {
  await addProduct(shop.db, 'syrup', { onHand: 8, track_batches: 1 });
  await addLot(shop.db, 'A', 'syrup', 5, { expiry_date: '2026-04-30' });
  await addLot(shop.db, 'B', 'syrup', 3, { expiry_date: '2026-05-31' });
  await addSale();
  await sell('syrup', 8);
  await giveBack('r1', 6, 0);
  expect(await lots()).toEqual({ A: 5, B: 1 });
  await giveBack('r2', 2, 6);
  expect(await lots()).toEqual({ A: 5, B: 3 });
  await giveBack('r3', 1, 8);
  expect(await lots()).toEqual({ A: 5, B: 3 });
  expect(await availableQty(shop.db, 'syrup')).toBe(9);
});

test.each([
  ['its number in another case', ' a1 ', '2026-04-30', false, 'A1', 1],
  ['another expiry', 'A1', null, false, null, 1],
  ['the number of a recalled lot', 'A1', '2026-04-30', true, 'A1', 0],
  ['another day of the month of a recalled lot', 'a-1', '2026-04-01', true, 'A1', 0],
])('goods received with %s', async (_name, lotNo, expiryDate, recalled, reused, active) => {
  await addProduct(shop.db, 'syrup', { track_batches: 1 });
  await addLot(shop.db, 'A1', 'syrup', 0, { expiry_date: '2026-04-30', is_active: 0 });
  if (recalled) {
    await insertRow(shop.db, 'distribution_recalls', {
      id: 'r',
      batch_id: 'A1',
      recall_notes: 'Mould',
      recalled_at: NOW,
    });
  }
  let id = '';
  await shop.db.transaction(async (tx) => {
    id = await ensureBatchTx(tx, { productId: 'syrup', lotNo, expiryDate, unitCost: 250, at: NOW });
  });
  const [lot] = await shop.db.all('SELECT lot_no, unit_cost, is_active FROM product_batches WHERE id = ?', [id]);
  expect(lot).toEqual({ lot_no: 'A1', unit_cost: 250, is_active: active });
  if (reused === null) expect(id).not.toBe('A1');
  else expect(id).toBe(reused);
});
