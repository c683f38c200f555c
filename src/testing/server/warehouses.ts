import type { AppDb, AppDbTx } from '@/devicedb/AppDb';
import { inTransaction } from '@/devicedb/inTransaction';
import { insertRow } from '@/devicedb/rows';
import { requirePermission } from '@/localapi/core/guards';
import { firstParam, trimmed } from '@/localapi/core/params';
import { notFound, ok } from '@/localapi/core/replies';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { WAREHOUSE } from '@/localapi/core/wire';
import type { JsonObject } from '@/rules/jsonObject';
import { newId } from '@/rules/newId';
import { num, record, rows, text } from '@/rules/wire';

import { recordFromDevice } from './answerAsDevice';

interface Named {
  id: string;
  name: string;
}

/** A workspace starts with the single warehouse of a device. Everything that hasn't been moved elsewhere is there. */
export async function makeWarehouses(db: AppDb): Promise<void> {
  await db.exec(`
    CREATE TABLE server_warehouses (id TEXT PRIMARY KEY, name TEXT NOT NULL);
    CREATE TABLE server_lot_places (batch_id TEXT PRIMARY KEY, warehouse_id TEXT NOT NULL);
    CREATE TABLE server_variants (id TEXT PRIMARY KEY, product_id TEXT NOT NULL, name TEXT NOT NULL);
  `);
  await insertRow(db, 'server_warehouses', { id: WAREHOUSE.id, name: WAREHOUSE.name });
}

export function registerWarehouses(router: Router, device: Router): void {
  router.get('/inventory/warehouses', listWarehouses);
  router.get('/products', (context) => listProducts(device, context));
  router.get('/products/:id/variants', listVariants);
  router.get('/products/:id/inventory', (context) => showStock(device, context));
  router.get('/inventory/batches/for-adjustment', (context) => listLotsToAdjust(device, context));
  router.get('/inventory/movements', (context) => listMovements(device, context));
  // No page of the app sends these. Journeys use them to set up a shop.
  router.post('/inventory/warehouses', createWarehouse);
  router.post('/products/:id/variants', createVariant);
  router.post('/inventory/batches/:id/transfer', transferLot);
}

async function listWarehouses(context: RouteContext) {
  requirePermission(context, 'inventory.read');
  return { data: await context.db.all<Named>('SELECT id, name FROM server_warehouses ORDER BY rowid') };
}

async function createWarehouse({ db, body }: RouteContext) {
  const warehouse = { id: newId(), name: text(body.name) };
  await insertRow(db, 'server_warehouses', warehouse);
  return ok(warehouse, 201);
}

async function listProducts(device: Router, context: RouteContext) {
  const reply = await recordFromDevice(device, context);
  const varied = await context.db.all<{ product_id: string }>('SELECT DISTINCT product_id FROM server_variants');
  const data = rows<{ id: string }>(reply.data).map((product) =>
    Object.assign({}, product, { has_variants: varied.some(({ product_id: id }) => id === product.id) }),
  );
  return { ...reply, data };
}

async function listVariants(context: RouteContext) {
  requirePermission(context, 'products.read');
  const { db, params } = context;
  return { data: await db.all<Named>('SELECT id, name FROM server_variants WHERE product_id = ?', [params.id ?? '']) };
}

async function createVariant({ db, params, body }: RouteContext) {
  const variant = { id: newId(), product_id: params.id ?? '', name: text(body.name) };
  await insertRow(db, 'server_variants', variant);
  return ok(variant, 201);
}

/** Moves a whole lot to another warehouse. */
async function transferLot({ db, params, body }: RouteContext) {
  const id = params.id ?? '';
  await inTransaction(db, async (tx) => {
    const [lot] = await tx.all<{ product_id: string; qty: number; on_hand: number }>(
      `SELECT product_id, qty_remaining AS qty, qty_on_hand AS on_hand
      FROM product_batches JOIN inventory USING (product_id) WHERE product_batches.id = ?`,
      [id],
    );
    if (!lot) return notFound('Batch');
    const moved = { product_id: lot.product_id, batch_id: id, transacted_at: new Date().toISOString() };
    const between = lot.on_hand - lot.qty;
    const out = { type: 'transfer_out', qty: -lot.qty, qty_before: lot.on_hand, qty_after: between };
    const back = { type: 'transfer_in', qty: lot.qty, qty_before: between, qty_after: lot.on_hand };
    for (const change of [out, back])
      await insertRow(tx, 'inventory_transactions', { id: newId(), ...moved, ...change });
    await tx.run('INSERT OR REPLACE INTO server_lot_places (batch_id, warehouse_id) VALUES (?, ?)', [
      id,
      text(body.warehouse_id),
    ]);
    return undefined;
  });
}

async function showStock(device: Router, context: RouteContext) {
  const { db, params } = context;
  const [stock] = rows<JsonObject>((await recordFromDevice(device, context)).data);
  if (!stock) return { data: [] };
  const places = await db.all<Named & { qty: number }>(
    `SELECT warehouse.id, name, sum(qty_remaining) AS qty
    FROM server_warehouses warehouse
    JOIN server_lot_places ON warehouse_id = warehouse.id
    JOIN product_batches lot ON lot.id = batch_id AND product_id = ?
    WHERE warehouse.id <> ? GROUP BY warehouse.id ORDER BY warehouse.rowid`,
    [params.id ?? '', WAREHOUSE.id],
  );
  const elsewhere = places.reduce((sum, { qty }) => sum + qty, 0);
  const here = { id: WAREHOUSE.id, name: WAREHOUSE.name, qty: num(stock.qty_on_hand) - elsewhere };
  return {
    data: [here, ...places].map(({ id, name, qty }) =>
      Object.assign({}, stock, {
        id: `${text(stock.id)} ${id}`,
        warehouse_id: id,
        warehouse: { id, name },
        qty_on_hand: qty,
        qty_reserved: id === WAREHOUSE.id ? stock.qty_reserved : 0,
      }),
    ),
  };
}

async function listLotsToAdjust(device: Router, context: RouteContext) {
  const wanted = trimmed(firstParam(context.query.warehouse_id)) ?? WAREHOUSE.id;
  const reply = await recordFromDevice(device, context);
  const lots = rows<JsonObject>(reply.data);
  const places = await placesOf(context.db);
  const there = lots.filter(({ id }) => (places.get(text(id))?.id ?? WAREHOUSE.id) === wanted);
  // Stock without a lot stays in the first warehouse.
  const loose = wanted === WAREHOUSE.id ? num(reply.inventory_total) - sumOf(lots) : 0;
  return { data: there, inventory_total: sumOf(there) + loose, has_batches: there.length > 0 };
}

function sumOf(lots: readonly JsonObject[]): number {
  return lots.reduce((all, lot) => all + num(lot.remaining_quantity), 0);
}

/** Filtered page by page, which is enough for journeys: they only have one. */
async function listMovements(device: Router, context: RouteContext) {
  const wanted = trimmed(firstParam(context.query.warehouse_id));
  const reply = await recordFromDevice(device, context);
  const places = await placesOf(context.db);
  const lots = await context.db.all<{ id: string; batch_id: string | null }>(
    'SELECT id, batch_id FROM inventory_transactions WHERE id IN (SELECT value FROM json_each(?))',
    [JSON.stringify(rows<JsonObject>(reply.data).map(({ id }) => id))],
  );
  const lotOf = new Map(lots.map(({ id, batch_id: lot }) => [id, lot ?? '']));
  const data = rows<JsonObject>(reply.data).map((moved) => {
    const place = moved.type === 'transfer_out' ? undefined : places.get(lotOf.get(text(moved.id)) ?? '');
    return Object.assign(moved, place && { warehouse: place });
  });
  if (wanted === null) return { ...reply, data };
  const there = data.filter(({ warehouse }) => record<{ id: string }>(warehouse).id === wanted);
  return { ...reply, data: there, total: there.length };
}

async function placesOf(db: AppDbTx): Promise<Map<string, Named>> {
  const places = await db.all<Named & { batch_id: string }>(
    'SELECT batch_id, warehouse.id, name FROM server_lot_places JOIN server_warehouses warehouse ON warehouse.id = warehouse_id',
  );
  return new Map(places.map(({ batch_id: lot, id, name }) => [lot, { id, name }]));
}
