import type { AppDbTx } from '@/devicedb/AppDb';
import { fortnights } from '@/localapi/core/fortnights';
import { POSTED_SQL } from '@/localapi/customers/orderAccount';
import { sinceFirstSql, soldLinesSql } from '@/localapi/stock/soldLines';
import type { Centavos } from '@/rules/money';
import { roundQty } from '@/rules/roundQty';

import type { ReportWindow } from './dayRange';

interface TopProduct {
  product_id: string;
  product_name: string;
  revenue: Centavos;
  /** In the units that were sold: a box counts as one. */
  qty: number;
}

const MOST = 5;

const ORDERED_THEN = 'order_date >= ?1 AND order_date < ?2';

/** The products with the highest revenue, from the register and orders together. */
export async function topProducts(db: AppDbTx, window: ReportWindow): Promise<TopProduct[]> {
  const parts = Array.from(fortnights(window, 2));
  if (parts.length === 1) return soldWithin(db, window, MOST);
  const products = new Map<string, TopProduct>();
  for (const sold of (await Promise.all(parts.map((part) => soldWithin(db, part)))).flat()) {
    const { revenue, qty } = products.get(sold.product_id) ?? { revenue: 0, qty: 0 };
    products.set(sold.product_id, { ...sold, revenue: revenue + sold.revenue, qty: roundQty(qty + sold.qty) });
  }
  const byRevenue = (one: TopProduct, other: TopProduct) =>
    other.revenue - one.revenue || (one.product_id < other.product_id ? -1 : 1);
  return [...products.values()].sort(byRevenue).slice(0, MOST);
}

/** By default all products that were sold. */
async function soldWithin(db: AppDbTx, { from, to }: ReportWindow, most = -1): Promise<TopProduct[]> {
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
    GROUP BY product_id ORDER BY revenue DESC, product_id LIMIT ?3`,
    [from, to, most],
  );
}
