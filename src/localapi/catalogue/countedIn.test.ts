import { expect, test } from 'vitest';

import { dice } from '@/testing/dice';
import { addDraft, addLot, addProduct } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';

import { isSameUnit } from './countedIn';

/** How many pieces each unit is. */
const PIECES = new Map([
  ['Piece', 1],
  ['pc', 1],
  ['Box', 12],
  ['Case', 240],
]);
const UNITS = [...PIECES.keys()];
const CSV_HEADER = 'name,base_unit,selling_price';

test.each([
  ['pcs', 'Piece', true],
  ['pieces', 'pc', true],
  ['Tablets', 'tablet', true],
  ['boxes', 'BOX', true],
  ['Box', 'pc', false],
  ['packs', 'Sack', false],
])('whether "%s" and "%s" are the same unit', (one, other, same) => {
  const units = [
    { name: 'Piece', abbreviation: 'pc' },
    { name: 'Box', abbreviation: null },
  ];
  expect(isSameUnit(one, other, units)).toBe(same);
});

test.each([1, 2, 3, 4])(
  'no merge, import or other unit makes goods out of nothing, or loses any (%i)',
  async (seed) => {
    const roll = dice(seed);
    const shop = await openShop();
    for (let each = 0; each < 12; each += 1) {
      const id = `Soap ${each}`;
      const stock = roll(3) === 0 ? roll(20) : 0;
      await addProduct(shop.db, id, { onHand: stock, base_unit: UNITS[roll(4)] ?? '', selling_price: 1000 });
      if (stock > 0 && roll(2) === 0)
        await addLot(shop.db, `L${roll(3)} of ${id}`, id, stock, { lot_no: `L${roll(3)}` });
      if (roll(4) === 0) await addDraft(shop.db, `order ${each}`, id, 1 + roll(5), 1 + roll(2) * 9);
      if (roll(4) === 0) await orderGoods(shop, id, 1 + roll(5));
    }
    const counts = { done: 0, refused: 0 };
    let before = await countPieces(shop);
    for (let turn = 0; turn < 60; turn += 1) {
      const left = await shop.db.all<{ id: string }>('SELECT id FROM products WHERE deleted_at IS NULL ORDER BY id');
      const [one, other] = [left[roll(left.length)]?.id, left[roll(left.length)]?.id];
      const unit = UNITS[roll(4)];
      const file = new FormData();
      file.append('file', new Blob([`${CSV_HEADER}\n${one},${unit},10`]), 'goods.csv');
      const ways = [
        () => shop.api.post('/products/merge', { target_id: one, source_ids: [other] }),
        () => shop.api.put(`/products/${one}`, { base_unit: unit }),
        () => shop.api.post('/products/import', file),
      ];
      const saved = await ways[roll(3)]?.().then(
        ({ data }) => !((data as { errors?: unknown[] }).errors ?? []).length,
        () => false,
      );
      counts[saved ? 'done' : 'refused'] += 1;
      const after = await countPieces(shop);
      expect(after, `${turn}: ${one}, ${other}, ${unit}`).toEqual(before);
      before = after;
    }
    expect(counts).toEqual({ done: expect.any(Number), refused: expect.any(Number) });
    expect(Math.min(counts.done, counts.refused)).toBeGreaterThan(5);
    await shop.close();
  },
);

async function orderGoods({ api }: Shop, id: string, quantity: number) {
  const items = [{ product_id: id, quantity, unit_cost: 5, lot_number: 'L9' }];
  await api.post('/inventory/goods-receipts', { received_date: '2026-03-01', items });
}

/** What is in stock, in lots, in open orders and on its way. */
async function countPieces({ db }: Shop) {
  const amounts = await db.all<{ place: string; unit: string; amount: number }>(`
    SELECT place, base_unit AS unit, amount FROM products JOIN (
      SELECT 'stock' AS place, product_id, qty_on_hand AS amount FROM inventory
      UNION ALL SELECT 'lots', product_id, qty_remaining FROM product_batches
      UNION ALL SELECT 'orders', product_id, quantity * pack_size FROM order_items
      UNION ALL SELECT 'deliveries', product_id, base_qty FROM goods_receipt_items
    ) ON product_id = products.id`);
  const pieces: Record<string, number> = {};
  for (const { place, unit, amount } of amounts) {
    pieces[place] = (pieces[place] ?? 0) + amount * (PIECES.get(unit) ?? NaN);
  }
  return pieces;
}
