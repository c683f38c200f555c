import type { AppDbTx } from '@/devicedb/AppDb';
import { lowStockAlertDays } from '@/devicedb/tenant';

import { soldLinesSql } from './soldLines';

const WEEK = 7 * 86_400_000;

/** What the SQL below binds: since when sales count, and for how many days the stock should last. */
export type LowStockParams = [since: string, days: number];

export async function lowStockParams(db: AppDbTx, now = new Date()): Promise<LowStockParams> {
  return [new Date(now.getTime() - WEEK).toISOString(), await lowStockAlertDays(db)];
}

/** For FROM: each product's `units` sold at the register since then, in base units. */
export function soldUnitsSql(since: string): string {
  return `(
    SELECT product_id, sum(quantity * pack_size) AS units FROM ${soldLinesSql(`transacted_at >= ${since}`)}
    GROUP BY product_id
  )`;
}

/**
 * The condition under which the inventory row `i` runs low: it has reached its reorder point, or covers no more than
 * these days at the rate of its `week`. Out of stock is not low.
 */
export function runsLowSql(days: string): string {
  return `(i.qty_on_hand > 0 AND (
    (i.reorder_point > 0 AND i.qty_on_hand <= i.reorder_point) OR 7 * i.qty_on_hand <= week.units * ${days}
  ))`;
}

/** The condition under which a product `p` runs low. */
export function lowStockSql(since: string, days: string): string {
  return `p.id IN (
    SELECT i.product_id FROM inventory i LEFT JOIN ${soldUnitsSql(since)} week ON week.product_id = i.product_id
    WHERE ${runsLowSql(days)}
  )`;
}
