import type { AppDbTx } from '@/devicedb/AppDb';
import { POSTED_SQL } from '@/localapi/customers/orderAccount';
import { sinceFirstSql, soldLinesSql } from '@/localapi/stock/soldLines';

import type { ReportWindow } from './dayRange';

interface TopProduct {
  product_id: string;
  product_name: string;
  revenue: number;
  /** In the units that were sold: a box counts as one. */
  qty: number;
}

const ORDERED_THEN = 'order_date >= ?1 AND order_date < ?2';

/** The five products with the highest revenue, from the register and orders together. */
export async function topProducts(db: AppDbTx, { from, to }: ReportWindow): Promise<TopProduct[]> {
  return db.all<TopProduct>(
    `SELECT product_id, max(product_name) AS product_name, sum(line_total) AS revenue, sum(quantity) AS qty
    FROM (
      SELECT product_id, product_name, line_total, quantity
      FROM ${soldLinesSql('transacted_at >= ?1 AND transacted_at < ?2')}
      UNION ALL
      SELECT product_id, product_name, line_total, quantity FROM order_items NOT INDEXED
      WHERE ${sinceFirstSql('order_items', ORDERED_THEN)}
        AND order_id IN (SELECT id FROM orders WHERE ${POSTED_SQL} AND ${ORDERED_THEN})
    )
    GROUP BY product_id ORDER BY revenue DESC, product_id LIMIT 5`,
    [from, to],
  );
}
