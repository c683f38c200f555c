import { givenFilters } from '@/localapi/core/givenFilters';
import { requirePermission } from '@/localapi/core/guards';
import { firstParam, trimmed } from '@/localapi/core/params';
import { countRows, readMetaPage } from '@/localapi/core/readPage';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { expiringLotsSql } from '@/localapi/stock/expiringLots';
import { todayKey } from '@/localapi/stock/lots';
import { productFound } from '@/localapi/stock/productFound';
import { type Centavos, pesos } from '@/rules/money';
import type { InventoryReportSummary, NearExpiryRow, StockReportRow } from '@/rules/records/ReportRecords';

import { EXPIRY_MONTH, expiryLotsSql, STOCK_LEVELS, stockSummary, type ExpiryLot } from './stockFigures';

interface StockLevel {
  product_id: string;
  name: string;
  sku: string | null;
  qty_on_hand: number;
  reorder_point: number;
  value: Centavos;
  status: StockReportRow['status'];
}

export function registerInventoryReports(router: Router): void {
  router.get('/reports/inventory/summary', showSummary);
  router.get('/reports/inventory/stock-levels', listStockLevels);
  router.get('/reports/inventory/near-expiry', listExpiringLots);
}

async function showSummary(context: RouteContext): Promise<InventoryReportSummary> {
  requirePermission(context, 'reports.read');
  const { db } = context;
  const [stock, expiring] = await Promise.all([
    stockSummary(db),
    countRows(db, `${expiringLotsSql('?1')} WHERE days BETWEEN 0 AND ?2`, [todayKey(), EXPIRY_MONTH]),
  ]);
  return {
    total_products: stock.skuCount,
    total_skus: stock.skuCount,
    low_stock_count: stock.runningLowCount,
    out_of_stock_count: stock.outCount,
    near_expiry_count: expiring,
    total_stock_value: pesos(stock.totalValue),
  };
}

async function listStockLevels(context: RouteContext) {
  requirePermission(context, 'reports.read');
  const { db, query } = context;
  const search = trimmed(firstParam(query.search));
  const { where, params } = givenFilters([productFound(search), ['status = ?', trimmed(firstParam(query.status))]]);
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

/** Expired lots come first. */
async function listExpiringLots(context: RouteContext) {
  requirePermission(context, 'reports.read');
  const { db, query } = context;
  const days = Math.max(1, Number.parseInt(String(firstParam(query.days)), 10) || EXPIRY_MONTH);
  const params = [todayKey(), days];
  const page = await readMetaPage<ExpiryLot>(db, query, {
    total: await countRows(db, `${expiringLotsSql('?1')} WHERE days <= ?2`, params),
    sql: `${expiryLotsSql()} LIMIT ? OFFSET ?`,
    params,
  });
  return { ...page, data: page.data.map(nearExpiryRow) };
}

function nearExpiryRow(lot: ExpiryLot): NearExpiryRow {
  return {
    id: lot.batchId,
    batch_id: lot.batchId,
    product_name: lot.productName,
    variant_name: null,
    lot_number: lot.lotNo,
    expiry_date: lot.expiryDate,
    days_until_expiry: lot.daysLeft,
    remaining_quantity: lot.qtyRemaining,
    warehouse_name: 'Main',
  };
}
