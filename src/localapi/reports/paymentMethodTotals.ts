import type { AppDbTx } from '@/devicedb/AppDb';
import { readInParts } from '@/localapi/core/readInParts';
import { TENDER_NAME } from '@/localapi/register/tenderName';
import { sinceFirstSql, untilLastSql } from '@/localapi/stock/soldLines';
import type { Centavos } from '@/rules/money';

import { addUp } from './addUp';
import type { ReportWindow } from './dayRange';

/** What was received by one payment method, in centavos. */
export interface MethodTotal {
  name: string;
  total: Centavos;
  count: number;
}

type Received = Omit<MethodTotal, 'name'> & { name: string | null; cash: Centavos };

const IN_WINDOW = 'transacted_at >= ?1 AND transacted_at < ?2';

/** Register sales and collections on account by payment method, largest first, less cash refunds. */
export async function paymentMethodTotals(db: AppDbTx, window: ReportWindow): Promise<MethodTotal[]> {
  const parts = await readInParts<Received>(
    db,
    'pos_transactions',
    window,
    `WITH sales AS MATERIALIZED (
      SELECT id, change_given FROM pos_transactions WHERE status = 'completed' AND ${IN_WINDOW}
    )
    SELECT name, sum(total) AS total, sum(count) AS count, total(total) FILTER (WHERE method = 'cash') AS cash
    FROM (
      SELECT ${TENDER_NAME} AS name, method, sum(amount) AS total, count(*) AS count FROM pos_payments NOT INDEXED
      WHERE ${sinceFirstSql('pos_payments', IN_WINDOW)} AND ${untilLastSql('pos_payments', IN_WINDOW)}
        AND method <> 'account' AND transaction_id IN (SELECT id FROM sales)
      GROUP BY method, method_name
      UNION ALL
      SELECT ${TENDER_NAME}, method, sum(amount), count(*) FROM payments
      WHERE status = 'completed' AND paid_at >= ?1 AND paid_at < ?2
      GROUP BY method, method_name
      -- Without a name: change, and cash for returned goods.
      UNION ALL
      SELECT NULL, NULL, -total(change_given), 0 FROM sales
      UNION ALL
      SELECT NULL, NULL, -total(refund_amount), 0 FROM pos_returns
      WHERE refund_method = 'cash' AND created_at >= ?1 AND created_at < ?2
      UNION ALL
      SELECT NULL, NULL, -total(amount), 0 FROM order_returns
      WHERE status = 'completed' AND credit_action = 'refund' AND created_at >= ?1 AND created_at < ?2
    )
    GROUP BY name`,
  );
  const rows = addUp(parts, 'name').sort((a, b) => b.cash - a.cash);
  const givenBack = rows.find(({ name }) => name === null)?.total ?? 0;
  const methods = rows.flatMap(({ name, ...sums }) => (name === null ? [] : [{ name, ...sums }]));
  // The method that received most cash, whatever the shop calls it.
  let drawer = methods.find(({ cash }) => cash > 0) ?? methods.find(({ name }) => name === 'Cash');
  if (!drawer) methods.push((drawer = { name: 'Cash', total: 0, count: 0, cash: 0 }));
  drawer.total += givenBack;
  return methods.filter(({ total }) => total !== 0).sort((a, b) => b.total - a.total);
}
