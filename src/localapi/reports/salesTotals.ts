import type { AppDbTx } from '@/devicedb/AppDb';
import { readInParts } from '@/localapi/core/readInParts';
import { POSTED_SQL } from '@/localapi/customers/orderAccount';
import type { Centavos } from '@/rules/money';

import { addUp } from './addUp';
import { arSummary } from './customerBalances';
import type { ReportWindow } from './dayRange';
import { cashFlowSql } from './revenueSeries';

export interface SalesTotals {
  /** Paid at the register, the number of sales, and the cash refunds. */
  posGross: Centavos;
  posCount: number;
  posReturns: Centavos;
  pos: Centavos;
  /** Collected on customers' accounts, less refunds for returned orders. */
  arGross: Centavos;
  orderRefunds: Centavos;
  ar: Centavos;
  revenue: Centavos;
  /** The total of all orders, and their number. */
  ordered: Centavos;
  orderCount: number;
  creditNotesRedeemed: Centavos;
  /** What all customers owe now, whatever the period. */
  outstandingAr: Centavos;
}

export async function salesTotals(db: AppDbTx, window: ReportWindow): Promise<SalesTotals> {
  const parts = await readInParts<SalesTotals>(
    db,
    'pos_transactions',
    window,
    `SELECT *, posGross - posReturns AS pos, arGross - orderRefunds AS ar,
      posGross - posReturns + arGross - orderRefunds AS revenue, 0 AS outstandingAr
    FROM (
      SELECT total(pos_gross) AS posGross, total(pos_count) AS posCount, total(pos_returns) AS posReturns,
        total(ar_gross) AS arGross, total(order_refunds) AS orderRefunds
      FROM ${cashFlowSql(() => 'NULL')}
    ), (
      SELECT total(total_amount) AS ordered, count(*) AS orderCount FROM orders
      WHERE ${POSTED_SQL} AND order_date >= ?1 AND order_date < ?2
    ), (
      SELECT total(amount) AS creditNotesRedeemed FROM credit_applications WHERE applied_at >= ?1 AND applied_at < ?2
    )`,
  );
  // As much as all open orders and accounts together: credit pays them first.
  const { totalOutstanding } = await arSummary(db);
  return Object.assign({}, ...addUp(parts), { outstandingAr: totalOutstanding });
}
