import { afterEach, beforeEach, expect, test } from 'vitest';

import { insertRow } from '@/devicedb/rows';
import { refusal } from '@/testing/refusal';
import { addDraft, addLot, addProduct } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';

const MONDAY = '2026-03-02T01:00:00.000Z';
const TUESDAY = '2026-03-03T01:00:00.000Z';

let shop: Shop;

beforeEach(async () => {
  shop = await openShop({ at: MONDAY });
  await addProduct(shop.db, 'syrup', { onHand: 9, avgCost: 650, reorderPoint: 4, track_batches: 1 });
});
afterEach(() => shop.close());

test('the stock of a product shows how much drafts have reserved', async () => {
  await addDraft(shop.db, 'o1', 'syrup', 2, 3);
  const { data } = await shop.api.get<unknown>('/products/syrup/inventory');
  expect(data).toEqual({
    data: [
      {
        id: 'syrup',
        product_id: 'syrup',
        branch: { id: 'main', name: 'Corner Store' },
        warehouse: null,
        warehouse_id: null,
        variant: null,
        qty_on_hand: 9,
        qty_reserved: 6,
        reorder_point: 4,
        avg_cost: 6.5,
      },
    ],
  });
});

test('all lots are listed with the received quantity, first expiry first', async () => {
  const move = async (id: string, type: string, qty: number) => {
    const row = { id, product_id: 'syrup', batch_id: 'A', type, qty, qty_before: 0, qty_after: 0 };
    await insertRow(shop.db, 'inventory_transactions', { ...row, transacted_at: MONDAY });
  };
  await addLot(shop.db, 'undated', 'syrup', 4);
  // 7 in the morning of 2 March in the Philippines.
  await addLot(shop.db, 'A', 'syrup', 0, { expiry_date: '2026-06-30', received_at: '2026-03-01T23:00:00.000Z' });
  await move('m1', 'receive', 10);
  await move('m2', 'sale', -10);
  await move('m3', 'sale_return', 2);
  await move('m4', 'adjustment_in', 1);
  const { data } = await shop.api.get<{ data: unknown[] }>('/products/syrup/batches');
  expect(data).toMatchObject({ total: 2, per_page: 100 });
  expect(data.data).toEqual([
    {
      id: 'A',
      batch_no: null,
      lot_number: 'A',
      received_date: '2026-03-02',
      expiry_date: '2026-06-30',
      remaining_quantity: 0,
      received_quantity: 11,
      cost_per_unit: 0,
      is_active: true,
      is_reserved: false,
      branch: null,
    },
    expect.objectContaining({ id: 'undated', expiry_date: null, remaining_quantity: 4, received_quantity: 4 }),
  ]);
  const second = await shop.api.get<unknown>('/products/syrup/batches', { params: { per_page: 1, page: 2 } });
  expect(second.data).toMatchObject({ data: [{ id: 'undated' }], total: 2 });
});

test.each([
  [{ expiry_date: '2026-07-31T16:00:00.000Z' }, { lot_number: 'A', expiry_date: '2026-07-31' }],
  [
    { lot_number: ' a ', expiry_date: '' },
    { lot_number: 'a', expiry_date: null },
  ],
  [{}, { lot_number: 'A', expiry_date: '2026-06-30' }],
])('correcting a lot with %j gives %j', async (body, lot) => {
  await addLot(shop.db, 'A', 'syrup', 4, { expiry_date: '2026-06-30' });
  shop.at(TUESDAY);
  const { data } = await shop.api.patch<unknown>('/products/syrup/batches/A', body);
  expect(data).toEqual({ message: 'Batch updated.', data: { id: 'A', ...lot } });
  expect(await shop.db.all('SELECT lot_no AS lot_number, expiry_date FROM product_batches')).toEqual([lot]);
  expect(await shop.db.all('SELECT updated_at FROM products')).toEqual([{ updated_at: TUESDAY }]);
});

const TWIN = refusal('A batch with this lot number and expiry date already exists.', 'lot_number');
const missing = { response: { status: 404, data: { message: 'Batch not found.' } } };
test.each([
  ['soap/batches/A', { lot_number: '' }, missing],
  [
    'syrup/batches/A',
    { lot_number: null, expiry_date: 'x' },
    refusal('The lot number field is required.', 'lot_number'),
  ],
  ['syrup/batches/A', { expiry_date: '31/12/2026' }, refusal('The expiry date is not a valid date.', 'expiry_date')],
  ['syrup/batches/A', { expiry_date: '2026-13-01' }, refusal('The expiry date is not a valid date.', 'expiry_date')],
  ['syrup/batches/A', { lot_number: 'b', expiry_date: null }, TWIN],
])('correcting %s with %j is refused', async (path, body, reason) => {
  await addProduct(shop.db, 'soap');
  await addLot(shop.db, 'A', 'syrup', 4, { expiry_date: '2026-06-30' });
  await addLot(shop.db, 'B', 'syrup', 0);
  await expect(shop.api.patch(`/products/${path}`, body)).rejects.toMatchObject(reason);
});
