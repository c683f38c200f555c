import { expect, test } from 'vitest';

import { addProduct } from '@/testing/rows';
import { openServerShop } from '@/testing/serverShop';
import { openShop } from '@/testing/shop';

import { fetchReceipt, type ReceiptDetail } from './goodsReceipts';
import { changesSince, findUnchanged } from './receiptChanges';

const draftOf = (quantity: number) => ({
  received_date: '2026-03-01',
  warehouse_id: 'main',
  items: [{ product_id: 'rice', quantity, unit_cost: 40 }],
});

test.each([
  ['a device', openShop],
  ['a server', openServerShop],
])('on %s, nobody goes on with other goods than they saw', async (_, open) => {
  const shop = await open();
  await addProduct(shop.db, 'rice', { base_unit: 'kg' });
  const { data } = await shop.api.post<{ data: { id: string } }>('/inventory/goods-receipts', draftOf(10));
  const { id } = data.data;
  const seen = await fetchReceipt(id);
  await shop.api.put(`/inventory/goods-receipts/${id}`, { ...draftOf(10), notes: 'Torn box' });
  await findUnchanged(id, seen);
  await shop.api.put(`/inventory/goods-receipts/${id}`, draftOf(1000));
  await expect(findUnchanged(id, seen)).rejects.toThrow(
    'Now: rice, 1000 at ₱40.00 per kg. Before: rice, 10 at ₱40.00 per kg.',
  );
  await shop.close();
});

test('whatever changes what goes into stock is told, as often as it changes', async () => {
  const shop = await openShop();
  await addProduct(shop.db, 'syrup', { track_batches: 1, purchase_pack_unit: 'box', purchase_pack_size: 24 });
  await addProduct(shop.db, 'soap');
  const line = { product_id: 'syrup', quantity: 1, unit_cost: 10, lot_number: 'L-1', expiry_date: '2027-01-31' };
  const items = [line, line, { product_id: 'soap', quantity: 1, unit_cost: 5 }];
  const draft = { received_date: '2026-03-01', items };
  const { data } = await shop.api.post<{ data: { id: string } }>('/inventory/goods-receipts', draft);
  const seen = await fetchReceipt(data.data.id);
  const [syrup, again, soap] = seen.lines;
  if (!syrup || !again || !soap) throw new Error('Lines are missing.');
  const told = (...lines: ReceiptDetail['lines']) => changesSince(seen, { ...seen, lines });
  const was = 'syrup, 1 at ₱10.00 per pc, lot L-1, expires 01/31/2027';
  expect(told(soap, syrup, again)).toBe('');
  expect(told(syrup, soap)).toBe(`Before: ${was}.`);
  expect(told(soap)).toBe(`Before: ${was} and 1 more line.`);
  expect(told(syrup, { ...again, uom: 'pack', lot: 'L-2', expiry: '', price: { retail: '12' } }, soap)).toBe(
    `Now: syrup, 1 at ₱10.00 per box of 24, lot L-2, sells for ₱12.00. Before: ${was}.`,
  );
  expect(changesSince(seen, { ...seen, warehouseId: 'north', warehouse: 'North' })).toBe('The goods go to North.');
  await shop.close();
});
