import type { AppDbTx } from '@/devicedb/AppDb';
import { POSTED_SQL } from '@/localapi/customers/orderAccount';
import { LOCAL_BRANCH_ID, splitName } from '@/localapi/people/localIdentity';
import { type Centavos, pesos } from '@/rules/money';
import { METHOD_TRAITS, readMethodType } from '@/rules/paymentMethodTypes';
import type { PosSession, PosSessionSummary } from '@/rules/records/PosSession';

import { shiftReading, type ShiftRow } from './shifts';
import { TENDER_NAME } from './tenderName';

/** The only register of a local device. */
export const LOCAL_TERMINAL = {
  id: 'local-terminal',
  name: 'Main Register',
  code: 'POS1',
  is_active: true,
  warehouse_id: null,
  branch_id: LOCAL_BRANCH_ID,
} as const;

type MethodTotal = Omit<PosSessionSummary['sales_by_method'][number], 'amount'> & { amount: Centavos };

export interface SessionRow extends ShiftRow {
  user_name: string | null;
  sale_count: number;
  sale_total: Centavos;
}

export async function loadShift(db: AppDbTx, id: string): Promise<SessionRow | null> {
  const [shift] = await db.all<SessionRow>(shiftRowsSql('id = ?'), [id, 1, 0]);
  return shift ?? null;
}

/** One page, newest first. Sales are only added up for its shifts. */
export function shiftRowsSql(where: string): string {
  return `SELECT shifts.*, users.name AS user_name,
      (SELECT count(*) FROM pos_transactions WHERE shift_id = shifts.id)
        + (SELECT count(*) FROM orders WHERE shift_id = shifts.id AND status <> 'pending') AS sale_count,
      (SELECT total(total_amount) FROM pos_transactions WHERE shift_id = shifts.id AND status = 'completed')
        + (SELECT total(total_amount) FROM orders WHERE shift_id = shifts.id AND ${POSTED_SQL}) AS sale_total
    FROM (
      SELECT rowid AS position, * FROM shifts WHERE ${where} ORDER BY opened_at DESC, rowid DESC LIMIT ? OFFSET ?
    ) AS shifts
    LEFT JOIN users ON users.id = user_id
    ORDER BY opened_at DESC, position DESC`;
}

/** A shift in the form of the server. For a shift without a user, the person who asks counts as the cashier. */
export function sessionJson(shift: SessionRow, askerId: string): PosSession {
  const { id, name, code, warehouse_id, branch_id } = LOCAL_TERMINAL;
  return {
    id: shift.id,
    session_no: shift.shift_no,
    terminal_id: id,
    cashier_id: shift.user_id ?? askerId,
    branch_id,
    opening_cash: pesos(shift.opening_float),
    status: shift.status,
    opened_at: shift.opened_at,
    closed_at: shift.closed_at,
    notes: shift.note,
    terminal: { id, name, code, warehouse_id },
    cashier: shift.user_id && shift.user_name ? { id: shift.user_id, ...splitName(shift.user_name) } : null,
    transactions_count: shift.sale_count,
    total_sales: pesos(shift.sale_total),
    ...(shift.status === 'closed' && {
      closing_cash: pesos(shift.counted_cash),
      expected_cash: pesos(shift.expected_cash),
      cash_variance: pesos(shift.over_short),
    }),
  };
}

export async function buildSummary(db: AppDbTx, shift: ShiftRow): Promise<PosSessionSummary> {
  const reading = await shiftReading(db, shift.id);
  return {
    transaction_count: reading.transactionCount,
    void_count: reading.voidCount,
    total_sales: pesos(reading.saleTotal - reading.cashRefunds),
    gross_sales: pesos(reading.saleTotal),
    refund_count: reading.refundCount,
    refund_amount: pesos(reading.cashRefunds),
    void_amount: pesos(reading.voidTotal),
    opening_cash: pesos(shift.opening_float),
    expected_cash: pesos(shift.status === 'closed' ? shift.expected_cash : reading.expectedCash),
    cash_expenses: pesos(reading.cashExpenses),
    sales_by_method: await salesByMethod(db, shift.id, reading.changeGiven),
  };
}

/** Cash counts without the change, whichever payment was too large. */
async function salesByMethod(db: AppDbTx, shiftId: string, changeGiven: number) {
  const tenders = await db.all<MethodTotal & { at_register: number }>(
    `SELECT method AS type, max(${TENDER_NAME}) AS name, sum(amount) AS amount, at_register
    FROM (
      SELECT method, method_name, payment_method_id, amount, 1 AS at_register
      FROM pos_transactions sales JOIN pos_payments ON transaction_id = sales.id
      WHERE shift_id = ?1 AND status = 'completed'
      UNION ALL
      SELECT method, method_name, payment_method_id, amount, 0 FROM payments WHERE shift_id = ?1 AND status = 'completed'
    )
    GROUP BY at_register, ifnull(payment_method_id, method)
    ORDER BY type, name`,
    [shiftId],
  );
  const totals = new Map<string, MethodTotal>();
  let change = changeGiven;
  for (const { type, name, amount, at_register } of tenders) {
    const givenBack = METHOD_TRAITS[readMethodType(type)].isCash && at_register === 1 ? Math.min(change, amount) : 0;
    change -= givenBack;
    const key = `${type} ${name}`;
    totals.set(key, { name, type, amount: (totals.get(key)?.amount ?? 0) + amount - givenBack });
  }
  return [...totals.values()].map(({ name, type, amount }) => ({ name, type, amount: pesos(amount) }));
}
