import type { AppDbTx } from '@/devicedb/AppDb';

import type { ReportWindow } from './revenueSeries';

interface TopProduct {
  product_id: string;
  product_name: string;
  revenue: number;
  /** In the units that were sold: a box counts as one. */
  qty: number;
}

/** The five that brought in most, at the register and in orders. */
export async function topProducts(db: AppDbTx, { from, to }: ReportWindow): Promise<TopProduct[]> {
  return db.all<TopProduct>(
    `SELECT product_id, max(product_name) AS product_name, sum(line_total) AS revenue, sum(quantity) AS qty
    FROM (
      ${linesOf(
        'pos_transaction_items',
        'transaction_id',
        `SELECT id FROM pos_transactions WHERE status = 'completed' AND transacted_at >= ?1 AND transacted_at < ?2`,
      )}
      UNION ALL
      ${linesOf(
        'order_items',
        'order_id',
        `SELECT id FROM orders WHERE status NOT IN ('pending', 'cancelled') AND order_date >= ?1 AND order_date < ?2`,
      )}
    )
    GROUP BY product_id ORDER BY revenue DESC, product_id LIMIT 5`,
    [from, to],
  );
}

/** Each IN sorts what it holds, so every page of the file is decrypted once. A join jumps, and takes three times as long. */
function linesOf(table: string, document: string, documents: string): string {
  return `SELECT product_id, product_name, line_total, quantity FROM ${table}
    WHERE rowid IN (SELECT rowid FROM ${table} WHERE ${document} IN (${documents}))`;
}
