import type { AppDbTx } from '@/devicedb/AppDb';
import { readRow } from '@/localapi/core/readRow';
import { bizSqlOffset } from '@/rules/businessTime';
import type { Centavos } from '@/rules/money';

import { expenseRowsSql, type ExpenseFilter, type ExpenseRow } from './expenses';

export interface ExpenseTotals {
  total: Centavos;
  /** The part of the total that is waiting to be voided. */
  pending: Centavos;
  count: number;
  /** The number of business days with expenses. */
  days: number;
}

export interface CategoryTotal {
  /** Null for expenses without a category. */
  categoryId: string | null;
  name: string;
  color: string | null;
  total: Centavos;
  count: number;
}

const ORDERS = {
  newest: 'expense_date DESC, total_amount DESC',
  biggest: 'total_amount DESC, expense_date DESC',
  category: '(SELECT name FROM expense_categories WHERE id = category_id), total_amount DESC',
};

export async function listExpenses(
  db: AppDbTx,
  { where, params }: ExpenseFilter,
  { sort = 'newest', limit = 500, offset = 0 }: { sort?: keyof typeof ORDERS; limit?: number; offset?: number } = {},
): Promise<ExpenseRow[]> {
  return db.all(expenseRowsSql(where, ORDERS[sort]), [...params, limit, offset]);
}

export async function biggestExpense(db: AppDbTx, filter: ExpenseFilter): Promise<ExpenseRow | null> {
  const [biggest] = await listExpenses(db, filter, { sort: 'biggest', limit: 1 });
  return biggest ?? null;
}

export async function expenseTotals(db: AppDbTx, { where, params }: ExpenseFilter): Promise<ExpenseTotals> {
  return readRow(
    db,
    `SELECT total(total_amount) AS total, total(total_amount) FILTER (WHERE void_status = 'pending') AS pending,
      count(*) AS count, count(DISTINCT date(expense_date, ${bizSqlOffset()})) AS days
    FROM expenses WHERE ${where}`,
    params,
  );
}

/** Largest first. */
export async function expenseTotalsByCategory(db: AppDbTx, { where, params }: ExpenseFilter): Promise<CategoryTotal[]> {
  return db.all(
    `SELECT category_id AS categoryId, ifnull(name, 'Uncategorized') AS name, color, total, count
    FROM (
      SELECT category_id, sum(total_amount) AS total, count(*) AS count FROM expenses WHERE ${where} GROUP BY category_id
    )
    LEFT JOIN expense_categories ON expense_categories.id = category_id
    ORDER BY total DESC, name`,
    params,
  );
}
