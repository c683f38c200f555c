import type { Instant } from '@/rules/businessTime';

const WEEK = 7 * 86_400_000;

/** Each product's `units` sold at the register in the last 7 days, in base units. */
export function weekSalesSql(now: Instant = Date.now()): string {
  const weekAgo = new Date(new Date(now).getTime() - WEEK).toISOString();
  // From the week's sales down to their products, once for all rows that ask.
  return `(
    SELECT item.product_id, sum(item.quantity * item.pack_size) AS units
    FROM pos_transactions sale CROSS JOIN pos_transaction_items item ON item.transaction_id = sale.id
    WHERE sale.transacted_at >= '${weekAgo}' AND sale.status = 'completed'
    GROUP BY item.product_id
  )`;
}

/**
 * The condition under which the inventory row `i` runs low: it has reached its reorder point, or covers no more than
 * these days at the rate of its `week`. Out of stock is not low.
 */
export function runsLowSql(days: number): string {
  return `(i.qty_on_hand > 0 AND (
    (i.reorder_point > 0 AND i.qty_on_hand <= i.reorder_point) OR 7 * i.qty_on_hand <= week.units * ${Math.trunc(days)}
  ))`;
}

/** The condition under which a product `p` runs low. */
export function lowStockSql(days: number, now?: Instant): string {
  return `p.id IN (
    SELECT i.product_id FROM inventory i LEFT JOIN ${weekSalesSql(now)} week ON week.product_id = i.product_id
    WHERE ${runsLowSql(days)}
  )`;
}
