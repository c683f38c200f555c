import type { AppDbTx } from '@/devicedb/AppDb';
import { bizSqlOffset } from '@/rules/businessTime';

/** From the first instant up to, and without, the second. */
export interface ReportWindow {
  from: string;
  to: string;
}

/** What came in on a business day, in centavos. */
export interface RevenuePeriod {
  period: string;
  /** Taken at the register, less what returns gave back in cash. Sales on account count when they are paid. */
  pos: number;
  posCount: number;
  /** Collected on customers' accounts, less what returned orders gave back. */
  orders: number;
  arCount: number;
}

/** The days with revenue, oldest first. */
export async function revenueSeries(db: AppDbTx, { from, to }: ReportWindow): Promise<RevenuePeriod[]> {
  return db.all<RevenuePeriod>(
    `SELECT period, sum(pos) AS pos, sum(pos_count) AS posCount, sum(orders) AS orders, sum(ar_count) AS arCount
    FROM (
      SELECT ${day('transacted_at')} AS period, sum(total_amount - amount_charged_to_account) AS pos,
        count(*) AS pos_count, 0 AS orders, 0 AS ar_count
      FROM pos_transactions
      WHERE status = 'completed' AND transacted_at >= ?1 AND transacted_at < ?2
      GROUP BY period
      UNION ALL
      SELECT ${day('created_at')} AS period, -sum(refund_amount), 0, 0, 0 FROM pos_returns
      WHERE refund_method = 'cash' AND created_at >= ?1 AND created_at < ?2
      GROUP BY period
      UNION ALL
      SELECT ${day('paid_at')} AS period, 0, 0, sum(amount), count(*) FROM payments
      WHERE status = 'completed' AND paid_at >= ?1 AND paid_at < ?2
      GROUP BY period
      UNION ALL
      SELECT ${day('created_at')} AS period, 0, 0, -sum(amount), 0 FROM order_returns
      WHERE status = 'completed' AND credit_action = 'refund' AND created_at >= ?1 AND created_at < ?2
      GROUP BY period
    )
    GROUP BY period ORDER BY period`,
    [from, to],
  );
}

function day(instant: string): string {
  return `date(${instant}, ${bizSqlOffset()})`;
}
