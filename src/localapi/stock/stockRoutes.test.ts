import { afterEach, beforeEach, expect, test } from 'vitest';

import { setKv } from '@/devicedb/kv';
import { insertRow } from '@/devicedb/rows';
import { addProduct } from '@/testing/rows';
import { openShop, type Shop } from '@/testing/shop';

const NOW = '2026-03-02T01:00:00.000Z';

let shop: Shop;
beforeEach(async () => {
  shop = await openShop({ at: NOW });
});
afterEach(() => shop.close());

async function addSale(id: string, productId: string, quantity: number, sale = {}) {
  const line = { product_name: productId, unit_price: 0, line_total: 0, created_at: NOW };
  await insertRow(shop.db, 'pos_transactions', {
    id,
    transaction_no: id,
    transacted_at: NOW,
    created_at: NOW,
    ...sale,
  });
  await insertRow(shop.db, 'pos_transaction_items', {
    ...line,
    id: `line-of-${id}`,
    transaction_id: id,
    product_id: productId,
    quantity,
    pack_size: 7,
  });
}

async function names(params: object) {
  const { data } = await shop.api.get<{ data: { product: { name: string } }[] }>('/inventory', { params });
  return data.data.map(({ product }) => product.name);
}

/** Seven were sold last week: enough stock for a product that has eight, but not for one that has seven. */
async function addProducts() {
  await addProduct(shop.db, 'Covers a week', { onHand: 7 });
  await addProduct(shop.db, 'covers more', { onHand: 8 });
  await addProduct(shop.db, 'At its reorder point', {
    onHand: 10,
    reorderPoint: 10,
    sku: 'R_10',
    barcode: '480000000012',
  });
  await addProduct(shop.db, 'Out', { onHand: 0, reorderPoint: 10 });
  await addProduct(shop.db, 'Owed', { onHand: -2 });
  await addProduct(shop.db, 'Sold long ago', { onHand: 1 });
  await addProduct(shop.db, 'Voided', { onHand: 1 });
  await addProduct(shop.db, 'Service', { is_trackable: 0 });
  await addProduct(shop.db, 'Retired', { is_active: 0 });
  await addSale('s1', 'Covers a week', 1);
  await addSale('s2', 'covers more', 1);
  await addSale('s3', 'Sold long ago', 9, { transacted_at: '2026-02-23T00:59:59.000Z' });
  await addSale('by a wrong clock', 'Sold long ago', 9, { transacted_at: '2027-03-02T01:00:00.000Z' });
  await addSale('s4', 'Voided', 9, { status: 'voided' });
}

test('the low-stock list counts what runs out within the alert days', async () => {
  await addProducts();
  const { data } = await shop.api.get<unknown>('/inventory/low-stock');
  expect(data).toEqual({
    count: 2,
    out_of_stock_count: 2,
    data: [
      { product_id: 'Covers a week', name: 'Covers a week', qty_on_hand: 7, reorder_point: 0 },
      { product_id: 'At its reorder point', name: 'At its reorder point', qty_on_hand: 10, reorder_point: 10 },
    ],
  });
  await setKv(shop.db, 'tenant_preferences', '{"low_stock_alert_days":8}');
  expect((await shop.api.get<unknown>('/inventory/low-stock')).data).toMatchObject({ count: 3 });
});

test.each([
  [{ low_stock: 1 }, ['At its reorder point', 'Covers a week']],
  [{ out_of_stock: 1 }, ['Out', 'Owed']],
  [{ low_stock: 1, out_of_stock: 1 }, []],
  [{ search: ' r_1 ' }, ['At its reorder point']],
  [{ search: '0480000000012' }, ['At its reorder point']],
  [{ search: 'covers', per_page: 1, page: 2 }, ['covers more']],
  [{ per_page: 3 }, ['At its reorder point', 'Covers a week', 'covers more']],
])('stock levels with %j', async (params, expected) => {
  await addProducts();
  expect(await names(params)).toEqual(expected);
});

test('a stock level names what pending orders hold', async () => {
  await addProduct(shop.db, 'Soap', { onHand: 30, reorderPoint: 40, sku: 'S1' });
  await insertRow(shop.db, 'customers', { id: 'ana', name: 'Ana', created_at: NOW, updated_at: NOW });
  const order = { customer_id: 'ana', order_date: NOW, subtotal: 0, total_amount: 0, created_at: NOW };
  const line = { product_name: 'Soap', tax_class: 'vatable', unit_price: 0, line_total: 0 };
  for (const status of ['pending', 'confirmed']) {
    await insertRow(shop.db, 'orders', { id: status, status, ...order });
    const quantities = { quantity: 2, pack_size: 12 };
    await insertRow(shop.db, 'order_items', {
      id: status,
      order_id: status,
      product_id: 'Soap',
      ...quantities,
      ...line,
    });
  }
  const { data } = await shop.api.get<unknown>('/inventory');
  expect(data).toMatchObject({
    total: 1,
    data: [
      {
        id: 'Soap',
        product_id: 'Soap',
        variant_id: null,
        warehouse_id: 'main',
        qty_on_hand: 30,
        qty_reserved: 24,
        reorder_point: 40,
        is_low: true,
        product: { id: 'Soap', name: 'Soap', sku: 'S1', barcode: null },
        warehouse: { id: 'main', name: 'Main Warehouse' },
      },
    ],
  });
});

test.each([
  [1, [{ id: 'main', name: 'Main Warehouse', is_active: true }]],
  [2, []],
])('page %i of the one warehouse', async (page, data) => {
  const reply = await shop.api.get<unknown>('/inventory/warehouses', { params: { page } });
  expect(reply.data).toMatchObject({ total: 1, data });
});
