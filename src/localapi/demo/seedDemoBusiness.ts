import axios from 'axios';

import type { AppDb } from '@/devicedb/AppDb';
import { createAdapter } from '@/localapi/core/adapter';
import { Router } from '@/localapi/core/Router';
import type { SessionUser } from '@/localapi/core/SessionUser';
import { registerAll } from '@/localapi/registerAll';
import { phDayKey } from '@/rules/businessTime';
import type { PriceLevelRecord } from '@/rules/records/CatalogueRecords';
import { listOf, record, text } from '@/rules/wire';

import {
  DEMO_CUSTOMERS,
  DEMO_EXPENSES,
  DEMO_ORDERS,
  DEMO_PRODUCTS,
  DEMO_SALES,
  type Basket,
  type Sku,
} from './demoBusiness';

const OPENING_CASH = 1000;
const REORDER_POINT = 10;

/** Fills a device without products with a small shop, through the same requests that the screens send. */
export async function seedDemoBusiness(db: AppDb, user: SessionUser): Promise<void> {
  const products = await db.all('SELECT 1 FROM products LIMIT 1');
  if (products.length > 0) return;

  const client = axios.create({ adapter: createAdapter(db, registerAll(new Router()), () => user) });
  const get = async (path: string) => (await client.get<unknown>(path)).data;
  /** The new record's id. */
  const post = async (path: string, body: object = {}) => {
    const reply = record<{ data: unknown }>((await client.post<unknown>(path, body)).data);
    return text(record<{ id: string }>(reply.data ?? reply).id);
  };
  const today = phDayKey(new Date());

  const productIds = await createProducts(get, post);
  await receiveStock(productIds, today, post);
  await db.run('UPDATE inventory SET reorder_point = ?', [REORDER_POINT]);
  const customerIds: string[] = [];
  for (const customer of DEMO_CUSTOMERS) customerIds.push(await post('/customers', customer));

  const itemsOf = (basket: Basket) =>
    Object.entries(basket).map(([code, quantity]) => {
      const product = DEMO_PRODUCTS.find(({ sku }) => sku === code);
      const id = product && productIds.get(product.sku);
      return { product_id: id, quantity, sell_uom: 'base', unit_price: product?.price };
    });

  const shiftId = await post('/pos/sessions/open', { terminal_id: 'local-terminal', opening_cash: OPENING_CASH });
  let cash = OPENING_CASH;
  for (const { basket, method, customer } of DEMO_SALES) {
    const amount = totalOf(basket);
    if (method === 'pm_cash') cash += amount;
    await post('/pos/transactions', {
      session_id: shiftId,
      ...(customer !== undefined && { customer_id: customerIds[customer] }),
      items: itemsOf(basket),
      payments: [{ payment_method_id: method, amount, ...(method === 'pm_gcash' && { reference_no: 'DEMO' }) }],
    });
  }
  await client.patch(`/pos/sessions/${shiftId}/close`, { closing_cash: cash });

  for (const { basket, customer, paid } of DEMO_ORDERS) {
    await post('/orders/complete', {
      customer_id: customerIds[customer],
      vat_inclusive: true,
      items: itemsOf(basket),
      ...(paid !== undefined && { payment_method_id: 'pm_cash', amount: paid }),
    });
  }

  const categories = await idsByName('/expense-categories', get);
  for (const { category, ...expense } of DEMO_EXPENSES) {
    const place = { category_id: categories.get(category) ?? null, payment_method_id: 'pm_cash' };
    await post('/expenses', { ...expense, expense_date: today, ...place });
  }
}

type Get = (path: string) => Promise<unknown>;
type Post = (path: string, body?: object) => Promise<string>;

async function createProducts(get: Get, post: Post): Promise<Map<Sku, string>> {
  const levels = listOf<PriceLevelRecord>(await get('/price-levels'));
  const defaultLevel = levels.find(({ is_default }) => is_default === true);
  // An attempt that failed before the first product has left its categories behind.
  const categories = await idsByName('/products/categories', get);
  const ids = new Map<Sku, string>();
  for (const { name, sku, category, price, cost, ...rest } of DEMO_PRODUCTS) {
    const categoryId = categories.get(category) ?? (await post('/products/categories', { name: category }));
    categories.set(category, categoryId);
    const taxClass = 'taxClass' in rest ? rest.taxClass : 'vatable';
    const product = { name, sku, category_id: categoryId, selling_price: price, cost_price: cost, tax_class: taxClass };
    const levelPrices = defaultLevel && { price_levels: [{ price_level_id: defaultLevel.id, price }] };
    ids.set(sku, await post('/products', { ...product, ...levelPrices }));
  }
  return ids;
}

async function receiveStock(productIds: ReadonlyMap<Sku, string>, day: string, post: Post): Promise<void> {
  const receiptId = await post('/inventory/goods-receipts', {
    received_date: day,
    warehouse_id: 'main',
    reference_no: 'DEMO-DR-001',
    items: DEMO_PRODUCTS.map(({ sku, received, cost }) => {
      return { product_id: productIds.get(sku), quantity: received, unit_cost: cost };
    }),
  });
  await post(`/inventory/goods-receipts/${receiptId}/confirm`);
}

async function idsByName(path: string, get: Get): Promise<Map<string, string>> {
  return new Map(listOf<{ id: string; name: string }>(await get(path)).map(({ id, name }) => [text(name), text(id)]));
}

function totalOf(basket: Basket): number {
  return DEMO_PRODUCTS.reduce((sum, { sku, price }) => sum + price * (basket[sku] ?? 0), 0);
}
