import type { AppDbTx } from '@/devicedb/AppDb';
import { givenFilters } from '@/localapi/core/givenFilters';
import { trimmed } from '@/localapi/core/params';
import { readRow } from '@/localapi/core/readRow';
import { withFlags } from '@/localapi/core/withFlags';
import { expiringLotsSql } from '@/localapi/stock/expiringLots';
import { todayKey } from '@/localapi/stock/lots';
import { productFound } from '@/localapi/stock/productFound';
import { type Centavos, roundCentavos } from '@/rules/money';

/** How far ahead the reports look for lots that expire, in days. */
export const EXPIRY_MONTH = 30;

/** For FROM: the products that are kept in stock. What is owed to customers is worth nothing. */
export const STOCK_LEVELS = `(
  SELECT product_id, name, sku, barcode, base_unit, track_batches, qty_on_hand, reorder_point, avg_cost,
    max(qty_on_hand, 0) * avg_cost AS value, reorder_point > 0 AND qty_on_hand <= reorder_point AS is_low,
    CASE WHEN qty_on_hand <= 0 THEN 'out' WHEN qty_on_hand <= reorder_point THEN 'low' ELSE 'ok' END AS status
  FROM products JOIN inventory ON product_id = products.id
  WHERE is_active = 1 AND is_trackable = 1
)`;

interface StockSummary {
  skuCount: number;
  totalValue: Centavos;
  /** At or below the reorder point, even with nothing left. */
  lowCount: number;
  outCount: number;
  /** The same without those that are out of stock. */
  runningLowCount: number;
}

export async function stockSummary(db: AppDbTx): Promise<StockSummary> {
  return readRow(
    db,
    `SELECT count(*) AS skuCount, round(total(value)) AS totalValue, count(*) FILTER (WHERE is_low) AS lowCount,
      count(*) FILTER (WHERE status = 'out') AS outCount, count(*) FILTER (WHERE status = 'low') AS runningLowCount
    FROM ${STOCK_LEVELS}`,
  );
}

export interface StockLevelEntry {
  productId: string;
  name: string;
  sku: string | null;
  baseUnit: string;
  qtyOnHand: number;
  reorderPoint: number;
  /** In centavos, as the value is. */
  avgCost: Centavos;
  stockValue: Centavos;
  trackBatches: boolean;
  /** Of the lots with stock, the expired ones included. */
  nearestExpiry: string | null;
  isLow: boolean;
}

/** By name. */
export async function listStockLevels(
  db: AppDbTx,
  { lowOnly = false, limit = 200, offset = 0, ...filter }: StockFilter = {},
): Promise<StockLevelEntry[]> {
  const search = trimmed(filter.search);
  const { where, params } = givenFilters([productFound(search), ['is_low = ?', lowOnly ? 1 : null]]);
  const order = 'ORDER BY name COLLATE NOCASE, product_id';
  const levels = await db.all<StockLevelEntry>(
    `SELECT product_id AS productId, name, sku, base_unit AS baseUnit, qty_on_hand AS qtyOnHand,
      reorder_point AS reorderPoint, avg_cost AS avgCost, round(value) AS stockValue, track_batches AS trackBatches,
      (SELECT min(expiry_date) FROM product_batches lots
        WHERE lots.product_id = page.product_id AND qty_remaining > 0) AS nearestExpiry,
      is_low AS isLow
    FROM (SELECT * FROM ${STOCK_LEVELS} WHERE ${where} ${order} LIMIT ? OFFSET ?) AS page ${order}`,
    [...params, limit, offset],
  );
  return withFlags(levels, 'trackBatches', 'isLow');
}

interface StockFilter {
  search?: string;
  /** Those at or below their reorder point alone. */
  lowOnly?: boolean;
  limit?: number;
  offset?: number;
}

export interface ExpiryLot {
  batchId: string;
  productId: string;
  productName: string;
  baseUnit: string;
  lotNo: string;
  /** A business day. */
  expiryDate: string;
  qtyRemaining: number;
  unitCost: Centavos;
  daysLeft: number;
  expired: boolean;
}

/** The lots with stock that expire within ?2 days of ?1 or have expired, first to expire first, with `more` columns. */
export function expiryLotsSql(more = ''): string {
  return `SELECT lots.id AS batchId, product_id AS productId, products.name AS productName, base_unit AS baseUnit,
      lot_no AS lotNo, expiry_date AS expiryDate, qty_remaining AS qtyRemaining, unit_cost AS unitCost,
      days AS daysLeft, days < 0 AS expired ${more}
    FROM ${expiringLotsSql('?1')} lots JOIN products ON products.id = product_id
    WHERE days <= ?2
    ORDER BY expiry_date, products.name COLLATE NOCASE, position`;
}

export async function listExpiryLots(
  db: AppDbTx,
  { today = todayKey(), withinDays = EXPIRY_MONTH } = {},
): Promise<ExpiryLot[]> {
  return withFlags(await db.all<ExpiryLot>(expiryLotsSql(), [today, withinDays]), 'expired');
}

/** What is kept in stock, what runs low and what expires, with the value in centavos of what has expired. */
export async function inventoryReport(db: AppDbTx, today = todayKey()) {
  const [summary, low, expiring] = await Promise.all([
    stockSummary(db),
    listStockLevels(db, { lowOnly: true, limit: 30 }),
    listExpiryLots(db, { today }),
  ]);
  const expired = expiring.filter((lot) => lot.expired);
  return {
    summary,
    low: low.sort((a, b) => a.qtyOnHand - b.qtyOnHand),
    expiring,
    expiredValue: expired.reduce((sum, { qtyRemaining, unitCost }) => sum + roundCentavos(qtyRemaining * unitCost), 0),
  };
}
