import type { Instant } from '@/rules/businessTime';

const WEEK = 7 * 86_400_000;

/**
 * The condition under which a product `p` with its inventory row `i` runs low: it has reached its reorder point, or
 * covers no more than these days at the rate of the last 7. Out of stock is not low.
 */
export function lowStockSql(days: number, now: Instant = Date.now()): string {
  const weekAgo = new Date(new Date(now).getTime() - WEEK).toISOString();
  return `(
    i.qty_on_hand > 0 AND (
      (i.reorder_point > 0 AND i.qty_on_hand <= i.reorder_point)
      OR p.id IN (
        -- From the week's sales down to their products, once for all rows that ask.
        SELECT item.product_id
        FROM pos_transactions sale
        CROSS JOIN pos_transaction_items item ON item.transaction_id = sale.id
        CROSS JOIN inventory stock ON stock.product_id = item.product_id
        WHERE sale.transacted_at >= '${weekAgo}' AND sale.status = 'completed'
        GROUP BY item.product_id
        HAVING 7 * stock.qty_on_hand <= sum(item.quantity * item.pack_size) * ${Math.trunc(days)}
      )
    )
  )`;
}
