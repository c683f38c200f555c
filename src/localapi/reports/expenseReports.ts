import { requirePermission } from '@/localapi/core/guards';
import { countRows, readMetaPage } from '@/localapi/core/readPage';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { expenseFilter, expenseRowsSql, type ExpenseRow } from '@/localapi/expenses/expenses';
import { expenseTotals, expenseTotalsByCategory } from '@/localapi/expenses/expenseTotals';
import { DAY, daysLater, isValidDayKey, phDayKey } from '@/rules/businessTime';
import { pesos } from '@/rules/money';
import type { ExpenseCategoryShare, ExpenseReportRow, ExpenseReportSummary } from '@/rules/records/ReportRecords';

import { dayRange } from './dayRange';

const RECORDED = "status = 'recorded'";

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
  const previous = (days: number) => ({ from: daysBefore(fromDay, days), to: daysBefore(toDay, days) });
  const [{ total, pending, count, days }, before] = await Promise.all([
    expenseTotals(db, expenseFilter(query, RECORDED)),
    length === null ? null : expenseTotals(db, expenseFilter({ ...query, ...previous(length) }, RECORDED)),
  ]);
  return {
    total_amount: pesos(total),
    pending_amount: pesos(pending),
    approved_count: count,
    avg_per_day: count === 0 ? 0 : pesos(total / (length ?? days)),
    vs_previous_period: before?.total ? percent(total - before.total, before.total) : null,
  };
}

async function listCategories(context: RouteContext): Promise<{ categories: ExpenseCategoryShare[] }> {
  requirePermission(context, 'reports.read');
  const categories = await expenseTotalsByCategory(context.db, expenseFilter(context.query, RECORDED));
  const sum = categories.reduce((whole, { total }) => whole + total, 0);
  return {
    categories: categories.map(({ categoryId, name, total, count }) => ({
      category_id: categoryId,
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
  const total = await countRows(db, `expenses WHERE ${where}`, params);
  const page = await readMetaPage<ExpenseRow>(db, query, { total, sql: expenseRowsSql(where), params });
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
  return daysLater(dayKey, -days).slice(0, 10);
}

/** With one decimal. */
function percent(part: number, whole: number): number {
  return Math.round((part / whole) * 1000) / 10;
}
