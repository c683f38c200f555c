import { afterEach, beforeEach, expect, test } from 'vitest';

import { addProduct } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';

import { fetchMovements, mapMovement, summarizeMovements } from './movements';

test.each([
  [{ reference_type: 'App\\Models\\GoodsReceipt', reference_id: 12 }, { ref: 'Goods Receipt #12' }],
  [{ reference_type: 'PosTransaction', reference_id: '0b5f7f0e-9f0e-4f57' }, { ref: 'Pos Transaction' }],
  [{ reference_id: 12 }, { ref: null }],
  [{ type: 'stock_take_in' }, { typeLabel: 'stock take_in', product: 'Product', qty: 0, qtyBefore: null, by: null }],
  [{ product: { name: 'Shirt' }, variant: { name: 'Red' } }, { product: 'Shirt — Red' }],
  [
    { batch: { lot_number: 'L1' }, created_by: { first_name: 'Ana', last_name: ' ' } },
    { lot: 'L1', by: 'Ana' },
  ],
  [{ notes: 'ADJ-000001 · count_correction · bin_4' }, { notes: 'ADJ-000001 · count correction · bin_4' }],
])('%j is read as %j', (wire, entry) => {
  expect(mapMovement(wire)).toMatchObject(entry);
});

test.each([
  [[], { in: 0, out: 0, net: 0, byType: [] }],
  [
    [
      ['stock_take', 1],
      ['receive', 5],
      ['sale', -2],
      ['sale', -1],
      ['adjustment', 0],
    ],
    {
      in: 6,
      out: 3,
      net: 3,
      byType: [
        { type: 'receive', label: 'Received', net: 5, count: 1 },
        { type: 'adjustment', label: 'Adjustment', net: 0, count: 1 },
        { type: 'sale', label: 'Sale', net: -3, count: 2 },
        { type: 'stock_take', label: 'stock take', net: 1, count: 1 },
      ],
    },
  ],
  [
    [
      ['receive', 0.3],
      ['sale', -0.1],
      ['sale', -0.2],
    ],
    { in: 0.3, out: 0.3, net: 0, byType: [{ net: 0.3 }, { net: -0.3 }] },
  ],
] as const)('%j comes to %j', (moved, summary) => {
  expect(summarizeMovements(moved.map(([type, qty]) => mapMovement({ type, qty })))).toMatchObject(summary);
});

let shop: Shop;
beforeEach(async () => {
  shop = await openShop({ at: '2026-03-02T23:30:00.000Z' });
});
afterEach(() => shop.close());

async function found(filter: object) {
  const { rows, total } = await fetchMovements({ page: 1, ...filter });
  return [total, ...rows.map(({ productId, qty, qtyAfter }) => `${productId} ${qty} → ${qtyAfter}`)];
}

test('the ledger of the shop is read page by page, by product, type, lot and business day', async () => {
  await addProduct(shop.db, 'rice');
  await addProduct(shop.db, 'soap');
  const change = (product: string, quantity: number) =>
    shop.api.post('/inventory/adjustments', { product_id: product, quantity, reason: 'Counted' });
  await change('rice', 5);
  await change('rice', -2);
  await change('soap', 1);
  expect(await found({ perPage: 2 })).toEqual([3, 'soap 1 → 1', 'rice -2 → 3']);
  expect(await found({ productId: 'rice', type: 'adjustment_in', from: '2026-03-03', to: '2026-03-03' })).toEqual([
    1,
    'rice 5 → 5',
  ]);
  expect(await found({ type: 'adjustment', to: '2026-03-02' })).toEqual([0]);
  expect(await found({ lot: 'L' })).toEqual([0]);
});
