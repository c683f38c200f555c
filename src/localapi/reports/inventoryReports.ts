import { givenFilters } from '@/localapi/core/givenFilters';
import { requirePermission } from '@/localapi/core/guards';
import { firstParam, likePattern, str } from '@/localapi/core/params';
import { countRows, readMetaPage } from '@/localapi/core/readPage';
import { readRow } from '@/localapi/core/readRow';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { expiringLotsSql } from '@/localapi/stock/expiringLots';
import { todayKey } from '@/localapi/stock/lots';
import { pesos } from '@/rules/money';
import type { InventoryReportSummary, NearExpiryRow, StockReportRow } from '@/rules/records/ReportRecords';

const MONTH = 30;

/** For FROM: the products that are kept in stock. What is owed to customers is worth nothing. */
const STOCK_LEVELS = `(
  SELECT product_id, name, sku, barcode, qty_on_hand, reorder_point, max(qty_on_hand, 0) * avg_cost AS value,
    CASE WHEN qty_on_hand <= 0 THEN 'out' WHEN qty_on_hand <= reorder_point THEN 'low' ELSE 'ok' END AS status
  FROM products JOIN inventory ON product_id = products.id
  WHERE is_active = 1 AND is_trackable = 1
)`;

interface StockLevel {
  product_id: string;
  name: string;
  sku: string | null;
  qty_on_hand: number;
  reorder_point: number;
  /** In centavos. */
  value: number;
  status: StockReportRow['status'];
}

interface ExpiringLot {
  id: string;
  product_name: string;
  lot_no: string;
  expiry_date: string;
  days: number;
  qty_remaining: number;
}

export function registerInventoryReports(router: Router): void {
  router.get('/reports/inventory/summary', showSummary);
  router.get('/reports/inventory/stock-levels', listStockLevels);
  router.get('/reports/inventory/near-expiry', listExpiringLots);
}

async function showSummary(context: RouteContext): Promise<InventoryReportSummary> {
  requirePermission(context, 'reports.read');
  const stock = await readRow<{ products: number; low: number; out: number; value: number; expiring: number }>(
    context.db,
    `SELECT count(*) AS products, count(*) FILTER (WHERE status = 'low') AS low,
      count(*) FILTER (WHERE status = 'out') AS out, total(value) AS value,
      (SELECT count(*) FROM ${expiringLotsSql('?1')} WHERE days BETWEEN 0 AND ?2) AS expiring
    FROM ${STOCK_LEVELS}`,
    [todayKey(), MONTH],
  );
  return {
    total_products: stock.products,
    total_skus: stock.products,
    low_stock_count: stock.low,
    out_of_stock_count: stock.out,
    near_expiry_count: stock.expiring,
    total_stock_value: pesos(stock.value),
  };
}

async function listStockLevels(context: RouteContext) {
  requirePermission(context, 'reports.read');
  const { db, query } = context;
  const search = str(firstParam(query.search));
  const { where, params } = givenFilters([
    ["concat_ws(char(10), name, sku, barcode) LIKE ? ESCAPE '!'", search && likePattern(search)],
    ['status = ?', str(firstParam(query.status))],
  ]);
  const page = await readMetaPage<StockLevel>(db, query, {
    total: await countRows(db, `${STOCK_LEVELS} WHERE ${where}`, params),
    sql: `SELECT * FROM ${STOCK_LEVELS} WHERE ${where} ORDER BY name COLLATE NOCASE, product_id LIMIT ? OFFSET ?`,
    params,
  });
  return { ...page, data: page.data.map(stockReportRow) };
}

function stockReportRow(level: StockLevel): StockReportRow {
  return {
    product_id: level.product_id,
    product_name: level.name,
    variant_name: null,
    sku: level.sku,
    warehouse_name: 'Main',
    qty_on_hand: level.qty_on_hand,
    qty_available: level.qty_on_hand,
    reorder_point: level.reorder_point || null,
    stock_value: pesos(level.value),
    status: level.status,
  };
}

/** What has expired comes first. */
async function listExpiringLots(context: RouteContext) {
  requirePermission(context, 'reports.read');
  const { db, query } = context;
  const days = Math.max(1, Number.parseInt(String(firstParam(query.days)), 10) || MONTH);
  const params = [todayKey(), days];
  const page = await readMetaPage<ExpiringLot>(db, query, {
    total: await countRows(db, `${expiringLotsSql('?1')} WHERE days <= ?2`, params),
    sql: `SELECT lots.id, name AS product_name, lot_no, expiry_date, days, qty_remaining
      FROM ${expiringLotsSql('?1')} lots JOIN products ON products.id = product_id
      WHERE days <= ?2
      ORDER BY expiry_date, name COLLATE NOCASE, position LIMIT ? OFFSET ?`,
    params,
  });
  return { ...page, data: page.data.map(nearExpiryRow) };
}

function nearExpiryRow(lot: ExpiringLot): NearExpiryRow {
  return {
    id: lot.id,
    batch_id: lot.id,
    product_name: lot.product_name,
    variant_name: null,
    lot_number: lot.lot_no,
    expiry_date: lot.expiry_date,
    days_until_expiry: lot.days,
    remaining_quantity: lot.qty_remaining,
    warehouse_name: 'Main',
  };
}
