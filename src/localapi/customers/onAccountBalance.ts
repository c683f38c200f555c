import type { AppDbTx } from '@/devicedb/AppDb';
import type { Centavos } from '@/rules/money';

import { OPEN_SQL } from './orderAccount';

/** The part of a customer's balance that no open order and no unused credit note accounts for. */
export async function onAccountBalance(db: AppDbTx, customerId: string): Promise<Centavos> {
  const [customer] = await db.all<{ outside: number }>(
    `SELECT current_balance
      - (SELECT ifnull(sum(total_amount - amount_paid), 0) FROM orders
        WHERE customer_id = customers.id AND ${OPEN_SQL})
      + (SELECT ifnull(sum(remaining), 0) FROM credit_notes
        WHERE customer_id = customers.id AND status = 'active') AS outside
    FROM customers WHERE id = ?`,
    [customerId],
  );
  return customer?.outside ?? 0;
}
