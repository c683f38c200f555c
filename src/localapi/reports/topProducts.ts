import type { AppDbTx } from '@/devicedb/AppDb';
import { readInParts } from '@/localapi/core/readInParts';
import { POSTED_SQL } from '@/localapi/customers/orderAccount';
import { sinceFirstSql, soldLinesSql } from '@/localapi/stock/soldLines';
import type { Centavos } from '@/rules/money';
import { roundQty } from '@/rules/roundQty';

import { addUp } from './addUp';
import type { ReportWindow } from './dayRange';

interface TopProduct {
  product_id: string;
  product_name: string;
  revenue: Centavos;
  /** In the units that were sold: a box counts as one. */
  qty: number;
}

const ORDERED_THEN = 'order_date >= ?1 AND order_date < ?2';

/** The five products with the highest revenue, from the register and orders together. */
export async function topProducts(db: AppDbTx, window: ReportWindow): Promise<TopProduct[]> {
  const parts = await readInParts<TopProduct>(
    db,
    'pos_transactions',
    window,
    `SELECT product_id, max(product_name) AS product_name, sum(line_total) AS revenue, sum(quantity) AS qty
    FROM (
      SELECT product_id, product_name, line_total, quantity
      FROM ${soldLinesSql('transacted_at >= ?1 AND transacted_at < ?2')}
      UNION ALL
      SELECT product_id, product_name, line_total, quantity FROM order_items NOT INDEXED
      WHERE ${sinceFirstSql('order_items', ORDERED_THEN)}
        AND order_id IN (SELECT id FROM orders WHERE ${POSTED_SQL} AND ${ORDERED_THEN})
    )
    GROUP BY product_id`,
  );
  const byRevenue = (one: TopProduct, other: TopProduct) =>
    other.revenue - one.revenue || (one.product_id < other.product_id ? -1 : 1);
  const best = addUp(parts, 'product_id').sort(byRevenue).slice(0, 5);
  return best.map((sold) => Object.assign(sold, { qty: roundQty(sold.qty) }));
}
