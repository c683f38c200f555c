import type { AppDbTx } from '@/devicedb/AppDb';
import { givenFilters } from '@/localapi/core/givenFilters';
import { requirePermission } from '@/localapi/core/guards';
import { firstParam, slicePage, trimmed } from '@/localapi/core/params';
import { countRows, readPage } from '@/localapi/core/readPage';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { WAREHOUSE } from '@/localapi/core/wire';
import type { StockLevelRecord } from '@/rules/records/StockRecords';

import { readReservations } from './availability';
import {
  lowStockParams,
  type LowStockParams,
  runsLowSql,
  shortStockSql,
  soldUnitsSql,
  STOCKED_PRODUCTS_SQL,
} from './lowStock';
import { productFound } from './productFound';

interface LevelRow {
  id: string;
  name: string;
  sku: string | null;
  barcode: string | null;
  qty_on_hand: number;
  reorder_point: number;
  is_low: number | null;
}

export function registerStock(router: Router): void {
  router.get('/inventory', listStockLevels);
  router.get('/inventory/low-stock', listLowStock);
  router.get('/inventory/warehouses', listWarehouses);
}

async function listStockLevels(context: RouteContext) {
  requirePermission(context, 'inventory.read');
  const { db, query } = context;
  const search = trimmed(firstParam(query.search));
  const alert = await lowStockParams(db);
  const { where, params } = givenFilters([
    productFound(search),
    [
      'id IN (SELECT value FROM json_each(?))',
      isOn(query.low_stock) ? JSON.stringify(await lowProducts(db, alert)) : null,
    ],
    [
      'NOT EXISTS (SELECT 1 FROM inventory WHERE product_id = products.id AND qty_on_hand > ?)',
      isOn(query.out_of_stock) ? 0 : null,
    ],
  ]);
  const listed = `${STOCKED_PRODUCTS_SQL} products WHERE ${where}`;
  const found = await readPage<LevelRow>(db, query, {
    perPage: 30,
    total: await countRows(db, listed, params),
    params: [...alert, ...params],
    // A week of sales is only added up for the products on the page.
    sql: `WITH alert (since, days) AS (VALUES (?, ?)), page AS MATERIALIZED (
      SELECT id, name, sku, barcode FROM ${listed} ORDER BY name COLLATE NOCASE, id LIMIT ? OFFSET ?
    )
    SELECT id, name, sku, barcode, ifnull(i.qty_on_hand, 0) AS qty_on_hand, ifnull(i.reorder_point, 0) AS reorder_point,
      ${runsLowSql('(SELECT days FROM alert)')} AS is_low
    FROM page
    LEFT JOIN inventory i ON i.product_id = id
    LEFT JOIN ${soldUnitsSql('(SELECT since FROM alert)', 'SELECT id FROM page')} week ON week.product_id = id
    ORDER BY name COLLATE NOCASE, id`,
  });
  const reserved = await readReservations(db);
  return { ...found, data: found.data.map((row) => stockLevelRecord(row, reserved.get(row.id) ?? 0)) };
}

async function listLowStock(context: RouteContext) {
  requirePermission(context, 'inventory.read');
  const { db } = context;
  const rows = await db.all<{ product_id: string; name: string; qty_on_hand: number; reorder_point: number }>(
    `SELECT id AS product_id, name, qty_on_hand, reorder_point FROM ${shortStockSql('?1', '?2')}
    ORDER BY qty_on_hand, name COLLATE NOCASE`,
    await lowStockParams(db),
  );
  const data = rows.filter((row) => row.qty_on_hand > 0);
  return { count: data.length, out_of_stock_count: rows.length - data.length, data };
}

function listWarehouses(context: RouteContext) {
  requirePermission(context, 'inventory.read');
  return slicePage([WAREHOUSE], context.query, 100);
}

/** Calculated once per request, because it adds up a whole week of sales. */
async function lowProducts(db: AppDbTx, alert: LowStockParams): Promise<string[]> {
  const rows = await db.all<{ id: string }>(
    `SELECT i.product_id AS id FROM inventory i LEFT JOIN ${soldUnitsSql('?1')} week ON week.product_id = i.product_id
    WHERE ${runsLowSql('?2')}`,
    alert,
  );
  return rows.map(({ id }) => id);
}

function isOn(value: string | string[] | undefined): boolean {
  return firstParam(value) === '1';
}

function stockLevelRecord(row: LevelRow, reserved: number): StockLevelRecord {
  const { id, name, sku, barcode, qty_on_hand, reorder_point, is_low: isLow } = row;
  return {
    id,
    product_id: id,
    variant_id: null,
    warehouse_id: WAREHOUSE.id,
    qty_on_hand,
    qty_reserved: reserved,
    reorder_point,
    is_low: isLow === 1,
    product: { id, name, sku, barcode },
    warehouse: { id: WAREHOUSE.id, name: WAREHOUSE.name },
  };
}
