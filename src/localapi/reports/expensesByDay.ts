import type { AppDbTx } from '@/devicedb/AppDb';
import { bizSqlOffset } from '@/rules/businessTime';
import type { Centavos } from '@/rules/money';

import type { ReportWindow } from './dayRange';

/** Expenses in centavos, by their business day. */
export async function expensesByDay(
  db: AppDbTx,
  { from, to }: ReportWindow,
): Promise<{ day: string; total: Centavos }[]> {
  return db.all<{ day: string; total: Centavos }>(
    `SELECT date(expense_date, ${bizSqlOffset()}) AS day, sum(total_amount) AS total FROM expenses
    WHERE status = 'recorded' AND expense_date >= ? AND expense_date < ?
    GROUP BY day ORDER BY day`,
    [from, to],
  );
}
