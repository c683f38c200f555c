import type { AppDbTx } from '@/devicedb/AppDb';
import { readInParts } from '@/localapi/core/readInParts';
import { bizSqlOffset } from '@/rules/businessTime';
import type { Centavos } from '@/rules/money';

import { addUp } from './addUp';
import type { ReportWindow } from './dayRange';

/** The money received in a period, in centavos. */
export interface RevenuePeriod {
  /** A business day, the Monday of a week, or a month as 2026-03. */
  period: string;
  /** Received at the register, less cash refunds. Sales on account count when they are paid. */
  pos: Centavos;
  posCount: number;
  /** Collected on customers' accounts, less refunds for returned orders. */
  orders: Centavos;
  arCount: number;
}

/** The period that a business `day` belongs to. */
const PERIODS = {
  daily: 'day',
  weekly: "date(day, 'weekday 0', '-6 days')",
  monthly: 'substr(day, 1, 7)',
};

/** The periods with revenue, oldest first. */
export async function revenueSeries(
  db: AppDbTx,
  window: ReportWindow,
  grouping: keyof typeof PERIODS = 'daily',
): Promise<RevenuePeriod[]> {
  const parts = await readInParts<RevenuePeriod>(
    db,
    'pos_transactions',
    window,
    `SELECT ${PERIODS[grouping]} AS period, sum(pos_gross - pos_returns) AS pos, sum(pos_count) AS posCount,
      sum(ar_gross - order_refunds) AS orders, sum(ar_count) AS arCount
    FROM ${cashFlowSql((instant) => `date(${instant}, ${bizSqlOffset()})`)}
    GROUP BY period ORDER BY period`,
  );
  // A day, a week or a month may lie in two parts.
  return addUp(parts, 'period');
}

/** For FROM: money received and refunded from ?1 up to ?2, with the business `day` of each timestamp. */
export function cashFlowSql(day: (instant: string) => string): string {
  return `(
    SELECT ${day('transacted_at')} AS day, sum(total_amount - amount_charged_to_account) AS pos_gross,
      count(*) AS pos_count, 0 AS pos_returns, 0 AS ar_gross, 0 AS ar_count, 0 AS order_refunds
    FROM pos_transactions
    WHERE status = 'completed' AND transacted_at >= ?1 AND transacted_at < ?2
    GROUP BY day
    UNION ALL
    SELECT ${day('created_at')} AS day, 0, 0, sum(refund_amount), 0, 0, 0 FROM pos_returns
    WHERE refund_method = 'cash' AND created_at >= ?1 AND created_at < ?2
    GROUP BY day
    UNION ALL
    SELECT ${day('paid_at')} AS day, 0, 0, 0, sum(amount), count(*), 0 FROM payments
    WHERE status = 'completed' AND paid_at >= ?1 AND paid_at < ?2
    GROUP BY day
    UNION ALL
    SELECT ${day('created_at')} AS day, 0, 0, 0, 0, 0, sum(amount) FROM order_returns
    WHERE status = 'completed' AND credit_action = 'refund' AND created_at >= ?1 AND created_at < ?2
    GROUP BY day
  )`;
}
