import type { AppDbTx } from '@/devicedb/AppDb';
import { notFound } from '@/localapi/core/replies';
import { UserError } from '@/localapi/core/UserError';
import { type Centavos, pesos } from '@/rules/money';
import { overLimitBy } from '@/rules/overLimitBy';
import type { CreditCheckResult } from '@/rules/records/SalesOrder';

/** How an order fits into its customer's credit. */
export interface CreditCheck {
  /** 0 without a limit. */
  limit: Centavos;
  outstanding: Centavos;
  orderTotal: Centavos;
  /** By how much the customer would exceed the limit; 0 without one. */
  overBy: Centavos;
  isHeld: boolean;
}

/** Refuses an order that would raise the customer's balance above the credit limit. Amounts are in centavos. */
export class CreditLimitError extends UserError {
  override name = 'CreditLimitError';

  constructor(
    readonly limit: number,
    readonly projected: number,
  ) {
    super('This would put the customer over their credit limit.');
  }
}

export async function checkCredit(db: AppDbTx, orderId = ''): Promise<CreditCheck> {
  const [check] = await db.all<Omit<CreditCheck, 'isHeld' | 'overBy'> & { added: number; isHeld: number }>(
    `SELECT max(ifnull(credit_limit, 0), 0) AS "limit", current_balance AS outstanding, total_amount AS orderTotal,
      iif(status = 'pending', total_amount, 0) AS added, credit_hold AS isHeld
    FROM orders JOIN customers ON customers.id = customer_id
    WHERE orders.id = ?`,
    [orderId],
  );
  if (!check) notFound('Order');
  const { added, isHeld, ...amounts } = check;
  const { limit, outstanding } = amounts;
  // For a confirmed order, the account already contains the amount.
  const overBy = overLimitBy(limit || null, outstanding + added);
  return { ...amounts, overBy, isHeld: isHeld === 1 };
}

export function creditCheckRecord({ limit, outstanding, orderTotal, overBy, isHeld }: CreditCheck): CreditCheckResult {
  return {
    applicable: limit > 0,
    allowed: overBy === 0 && !isHeld,
    credit_limit: pesos(limit),
    outstanding: pesos(outstanding),
    order_total: pesos(orderTotal),
    over_by: pesos(overBy),
  };
}
