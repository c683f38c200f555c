import type { AppDbTx } from '@/devicedb/AppDb';
import { givenFilters } from '@/localapi/core/givenFilters';
import { requirePermission } from '@/localapi/core/guards';
import { firstParam, likePattern, slicePage, str } from '@/localapi/core/params';
import { countRows, readPage } from '@/localapi/core/readPage';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { WAREHOUSE } from '@/localapi/core/wire';

import { readReservations } from './availability';
import { lowStockParams, lowStockSql } from './lowStock';

/** For FROM. */
const STOCKED_PRODUCTS = `products p LEFT JOIN inventory i ON i.product_id = p.id
  WHERE p.is_active = 1 AND p.is_trackable = 1`;

interface LevelRow {
  id: string;
  name: string;
  sku: string | null;
  barcode: string | null;
  on_hand: number;
  reorder_point: number;
}

export function registerStock(router: Router): void {
  router.get('/inventory', listStockLevels);
  router.get('/inventory/low-stock', listLowStock);
  router.get('/inventory/warehouses', listWarehouses);
}

async function listStockLevels(context: RouteContext) {
  requirePermission(context, 'inventory.read');
  const { db, query } = context;
  const search = str(firstParam(query.search));
  const low = await lowProducts(db);
  const { where, params } = givenFilters([
    ["concat_ws(char(10), p.name, p.sku, p.barcode) LIKE ? ESCAPE '!'", search && likePattern(search)],
    ['p.id IN (SELECT value FROM json_each(?))', isOn(query.low_stock) ? JSON.stringify([...low]) : null],
    ['ifnull(i.qty_on_hand, 0) <= ?', isOn(query.out_of_stock) ? 0 : null],
  ]);
  const found = await readPage<LevelRow>(db, query, {
    perPage: 30,
    total: await countRows(db, `${STOCKED_PRODUCTS} AND ${where}`, params),
    params,
    sql: `SELECT p.id, p.name, p.sku, p.barcode, ifnull(i.qty_on_hand, 0) AS on_hand,
      ifnull(i.reorder_point, 0) AS reorder_point
    FROM ${STOCKED_PRODUCTS} AND ${where}
    ORDER BY p.name COLLATE NOCASE, p.id
    LIMIT ? OFFSET ?`,
  });
  const reserved = await readReservations(db);
  const data = found.data.map((row) => stockLevelRecord(row, reserved.get(row.id) ?? 0, low.has(row.id)));
  return { ...found, data };
}

async function listLowStock(context: RouteContext) {
  requirePermission(context, 'inventory.read');
  const { db } = context;
  const rows = await db.all<{ product_id: string; name: string; qty_on_hand: number; reorder_point: number }>(
    `SELECT p.id AS product_id, p.name, ifnull(i.qty_on_hand, 0) AS qty_on_hand,
      ifnull(i.reorder_point, 0) AS reorder_point
    FROM ${STOCKED_PRODUCTS} AND (ifnull(i.qty_on_hand, 0) <= 0 OR ${lowStockSql('?1', '?2')})
    ORDER BY ifnull(i.qty_on_hand, 0), p.name COLLATE NOCASE`,
    await lowStockParams(db),
  );
  const data = rows.filter((row) => row.qty_on_hand > 0);
  return { count: data.length, out_of_stock_count: rows.length - data.length, data };
}

function listWarehouses(context: RouteContext) {
  requirePermission(context, 'inventory.read');
  return slicePage([WAREHOUSE], context.query, 100);
}

/** Found once per request: it sums up a whole week of sales. */
async function lowProducts(db: AppDbTx): Promise<ReadonlySet<string>> {
  const rows = await db.all<{ id: string }>(
    `SELECT p.id FROM ${STOCKED_PRODUCTS} AND ${lowStockSql('?1', '?2')}`,
    await lowStockParams(db),
  );
  return new Set(rows.map(({ id }) => id));
}

function isOn(value: string | string[] | undefined): boolean {
  return firstParam(value) === '1';
}

function stockLevelRecord(row: LevelRow, reserved: number, isLow: boolean) {
  const { id, name, sku, barcode, on_hand, reorder_point } = row;
  return {
    id,
    product_id: id,
    variant_id: null,
    warehouse_id: WAREHOUSE.id,
    qty_on_hand: on_hand,
    qty_reserved: reserved,
    reorder_point,
    is_low: isLow,
    product: { id, name, sku, barcode },
    warehouse: { id: WAREHOUSE.id, name: WAREHOUSE.name },
  };
}
