import type { AppDbTx } from '@/devicedb/AppDb';
import { requirePermission } from '@/localapi/core/guards';
import { countRows, readMetaPage } from '@/localapi/core/readPage';
import { readRow } from '@/localapi/core/readRow';
import type { Query, RouteContext, Router } from '@/localapi/core/Router';
import { expenseFilter, expenseRowsSql, type ExpenseRow } from '@/localapi/expenses/expenses';
import { bizSqlOffset, DAY, phDayKey } from '@/rules/businessTime';
import { isValidDayKey } from '@/rules/dateDigits';
import { pesos } from '@/rules/money';
import type { ExpenseCategoryShare, ExpenseReportRow, ExpenseReportSummary } from '@/rules/records/ReportRecords';

import { dayRange } from './dayRange';

const RECORDED = "status = 'recorded'";

interface ExpenseTotals {
  total: number;
  pending: number;
  count: number;
  /** On how many business days there were any. */
  days: number;
}

export function registerExpenseReports(router: Router): void {
  router.get('/reports/expenses/summary', showSummary);
  router.get('/reports/expenses/by-category', listCategories);
  router.get('/reports/expenses/transactions', listExpenses);
}

async function showSummary(context: RouteContext): Promise<ExpenseReportSummary> {
  requirePermission(context, 'reports.read');
  const { db, query } = context;
  const { fromDay, toDay } = dayRange(query);
  const isWhole = isValidDayKey(fromDay) && isValidDayKey(toDay);
  const length = isWhole ? Math.max(1, (Date.parse(toDay) - Date.parse(fromDay)) / DAY + 1) : null;
  const [{ total, pending, count, days }, before] = await Promise.all([
    expenseTotals(db, query),
    length === null
      ? null
      : expenseTotals(db, { ...query, from: daysBefore(fromDay, length), to: daysBefore(toDay, length) }),
  ]);
  return {
    total_amount: pesos(total),
    pending_amount: pesos(pending),
    approved_count: count,
    avg_per_day: count === 0 ? 0 : pesos(total / (length ?? days)),
    vs_previous_period: before?.total ? percent(total - before.total, before.total) : null,
  };
}

async function expenseTotals(db: AppDbTx, query: Query): Promise<ExpenseTotals> {
  const { where, params } = expenseFilter(query, RECORDED);
  return readRow<ExpenseTotals>(
    db,
    `SELECT total(total_amount) AS total, total(total_amount) FILTER (WHERE void_status = 'pending') AS pending,
      count(*) AS count, count(DISTINCT date(expense_date, ${bizSqlOffset()})) AS days
    FROM expenses WHERE ${where}`,
    params,
  );
}

async function listCategories(context: RouteContext): Promise<{ categories: ExpenseCategoryShare[] }> {
  requirePermission(context, 'reports.read');
  const { where, params } = expenseFilter(context.query, RECORDED);
  const categories = await context.db.all<{ id: string | null; name: string; total: number; count: number }>(
    `SELECT category_id AS id, ifnull(name, 'Uncategorized') AS name, total, count
    FROM (
      SELECT category_id, sum(total_amount) AS total, count(*) AS count FROM expenses WHERE ${where} GROUP BY category_id
    )
    LEFT JOIN expense_categories ON expense_categories.id = category_id
    ORDER BY total DESC, name`,
    params,
  );
  const sum = categories.reduce((whole, { total }) => whole + total, 0);
  return {
    categories: categories.map(({ id, name, total, count }) => ({
      category_id: id,
      category_name: name,
      total_amount: pesos(total),
      count,
      percentage: sum === 0 ? 0 : percent(total, sum),
    })),
  };
}

async function listExpenses(context: RouteContext) {
  requirePermission(context, 'reports.read');
  const { db, query } = context;
  const { where, params } = expenseFilter(query);
  const page = await readMetaPage<ExpenseRow>(db, query, {
    total: await countRows(db, `expenses WHERE ${where}`, params),
    sql: expenseRowsSql(where),
    params,
  });
  return { ...page, data: page.data.map(expenseReportRow) };
}

function expenseReportRow(expense: ExpenseRow): ExpenseReportRow {
  return {
    id: expense.id,
    expense_no: expense.expense_no,
    expense_date: phDayKey(expense.expense_date),
    description: expense.description,
    category_name: expense.category_name,
    total_amount: pesos(expense.total_amount),
    status: expense.status === 'voided' ? 'voided' : 'approved',
  };
}

function daysBefore(dayKey: string, days: number): string {
  return new Date(Date.parse(dayKey) - days * DAY).toISOString().slice(0, 10);
}

/** With one decimal. */
function percent(part: number, whole: number): number {
  return Math.round((part / whole) * 1000) / 10;
}
