// Only tests use these figures: they check all books at once by them. The dashboard gets its own in dashboardRoute.ts.
import type { AppDbTx } from '@/devicedb/AppDb';
import { OPEN_SHIFT_SQL } from '@/localapi/core/openShift';
import { readRow } from '@/localapi/core/readRow';
import { recordedExpenses } from '@/localapi/expenses/expenses';
import { expenseTotalsByCategory } from '@/localapi/expenses/expenseTotals';
import { soldLinesSql } from '@/localapi/stock/soldLines';
import {
  alignSeries,
  bizSqlOffset,
  daysLater,
  phDayStartUtc,
  rangeDayKeys,
  rangeWindow,
  todayWindow,
} from '@/rules/businessTime';

import { arSummary } from './customerBalances';
import { justAfter, type ReportWindow } from './dayRange';
import { agingAndDebtors, PAID } from './debtors';
import { expensesByDay } from './expensesByDay';
import { inventoryBlock } from './inventoryBlock';
import { cogsSummary, salesSummary, salesTotalsByDay, type SalesSummary } from './saleFigures';
import { listSales } from './saleList';

/**
 * Derived from the function's return value, so a field added or renamed there changes this type
 * with it.
 */
export type DashboardData = Awaited<ReturnType<typeof getDashboardData>>;

/**
 * How the shop stands at an instant, with a trend over a range like '7d'. Money is in centavos. Stock that lasts no
 * longer than the low-stock days runs low.
 */
export async function getDashboardData(db: AppDbTx, range = '7d', now = new Date(), lowStockDays = 7) {
  const { phToday, startUtc, nowUtc } = todayWindow(now);
  // The windows leave out their end, so the end lies just past the instant and a sale stamped
  // exactly now still counts.
  const to = justAfter(now);
  const today = { from: startUtc, to };
  // Cut at the same time of day: at noon, today's morning is set against yesterday's morning, not
  // against a whole day.
  const yesterday = { from: daysLater(startUtc, -1), to: daysLater(to, -1) };
  // A phToday of 2026-03-02 gives 2026-03-01, whose start is 16:00 UTC of 28 February.
  const month = { from: phDayStartUtc(`${phToday.slice(0, 7)}-01`), to };
  const sales = await salesSummary(db, today);
  const inventory = await inventoryBlock(db, now, lowStockDays);
  // lateCount is split off because it only feeds alertCount below; what remains in ar goes out as
  // it is.
  const { lateCount, ...ar } = await arBlock(db, now);
  // The trend starts where the range does but ends at this instant, like the other windows.
  const trend = await trendBlock(db, rangeDayKeys(range, now), { from: rangeWindow(range, now).from, to });
  // The blocks are awaited one by one in the order written. For bestDay an equal day doesn't
  // replace the one found, so of nets 5, 9, 9 the first 9 wins; it is null only when the trend has
  // no days.
  return {
    asOf: nowUtc,
    partial: await isPartial(db, today),
    range,
    store: await storeBlock(db),
    cash: await cashBlock(db, sales, today, yesterday),
    profit: await profitBlock(db, sales, today),
    ar,
    expenses: await expensesBlock(db, today),
    inventory,
    activity: await activityBlock(db, sales, today, yesterday),
    trend,
    bestDay: trend.reduce<Trend | null>((best, day) => (best && best.net >= day.net ? best : day), null),
    monthToDate: await monthBlock(db, month),
    weekly: await weeklyBlock(db, now, to),
    recentSales: await recentSales(db, 3),
    alertCount: inventory.outOfStockCount + lateCount,
  };
}

interface Trend {
  date: string;
  net: number;
}

async function storeBlock(db: AppDbTx): Promise<{ openedAt: string | null }> {
  // The inner SELECT stands as a value, so there is one row even when no shift is open, with null
  // in openedAt.
  return readRow(db, `SELECT (SELECT opened_at FROM shifts WHERE id = ${OPEN_SHIFT_SQL}) AS openedAt`);
}

async function cashBlock(db: AppDbTx, { netSales }: SalesSummary, today: ReportWindow, yesterday: ReportWindow) {
  // cashIn already has the expenses taken off, so it can be below zero. That is why the change is
  // divided by the absolute value: from -200 to 100 is +1.5, where dividing by -200 would turn the
  // rise into a fall. With nothing to compare against, a before of 0, the change is null.
  const { cashIn, expenses } = await cashFlow(db, today);
  const { cashIn: before } = await cashFlow(db, yesterday);
  return {
    cashInToday: cashIn,
    salesToday: netSales,
    expensesToday: expenses,
    deltaVsYesterday: before === 0 ? null : (cashIn - before) / Math.abs(before),
  };
}

/** What was taken at the register and collected on account, less what was spent. */
async function cashFlow(
  db: AppDbTx,
  { from, to }: ReportWindow,
): Promise<{ cashIn: number; collected: number; expenses: number }> {
  // Each of the three subqueries is an aggregate without GROUP BY and so gives exactly one row;
  // joined by commas they still give one. total() returns 0 for no rows where sum() would return
  // NULL and make cashIn NULL too. What a sale charged to the account is left out of taken, as it
  // counts under collected once the customer pays.
  return readRow(
    db,
    `SELECT taken + collected - expenses AS cashIn, collected, expenses FROM (
      SELECT total(total_amount - amount_charged_to_account) AS taken FROM pos_transactions
      WHERE status = 'completed' AND transacted_at >= ?1 AND transacted_at < ?2
    ), (
      SELECT total(credit) AS collected FROM customer_ar_ledger
      WHERE transaction_date >= ?1 AND transaction_date < ?2 AND ${PAID}
    ), (
      SELECT total(total_amount) AS expenses FROM expenses
      WHERE status = 'recorded' AND expense_date >= ?1 AND expense_date < ?2
    )`,
    [from, to],
  );
}

/** Beside the whole of the same weekday last week. */
async function profitBlock(db: AppDbTx, { netSales }: SalesSummary, today: ReportWindow) {
  // From seven days before today's start to six days before it, which is one full day, while today
  // runs only up to now.
  const lastWeek = { from: daysLater(today.from, -7), to: daysLater(today.from, -6) };
  const { cogs } = await cogsSummary(db, today);
  // Margins are fractions and their difference is given in points: 0.30 after 0.25 is 5. If either
  // day has no margin there is no difference.
  const margin = marginOf(netSales, cogs);
  const before = marginOf((await salesSummary(db, lastWeek)).netSales, (await cogsSummary(db, lastWeek)).cogs);
  return {
    grossProfit: netSales - cogs,
    margin,
    marginDeltaPoints: margin === null || before === null ? null : (margin - before) * 100,
  };
}

/**
 * Without positive net sales a margin has no meaning, and zero would divide by zero. 1000 sold at
 * a cost of 700 gives 0.3; a cost above the sales gives a negative margin.
 */
function marginOf(net: number, cost: number): number | null {
  return net > 0 ? (net - cost) / net : null;
}

async function arBlock(db: AppDbTx, now: Date) {
  const { totalOutstanding, customersWithBalance } = await arSummary(db);
  // The total and the ages come from two separate reads. Overdue is the sum of the two late ages,
  // without current.
  const { current, week, older, overdueCount, lateCount, topDebtors } = await agingAndDebtors(db, now);
  return {
    arTotal: totalOutstanding,
    customerCount: customersWithBalance,
    overdueCount,
    aging: { current, d1_7: week, d8plus: older },
    overdue: week + older,
    topDebtors,
    lateCount,
  };
}

/** The four largest categories, and the others together. */
async function expensesBlock(db: AppDbTx, today: ReportWindow) {
  const categories = await expenseTotalsByCategory(db, recordedExpenses(today));
  // splice cuts the list itself: it returns all from the fifth on and leaves the first four in
  // categories, so it has to run before largest is built. Totals of 50, 40, 30, 20, 10 and 5 give
  // four rows and an Other of 15. This relies on the totals arriving largest first.
  const others = categories.splice(4).reduce((sum, { total }) => sum + total, 0);
  const largest = categories.map(({ name, total }) => ({ category: name, amount: total }));
  return others > 0 ? [...largest, { category: 'Other', amount: others }] : largest;
}

async function activityBlock(db: AppDbTx, sales: SalesSummary, today: ReportWindow, yesterday: ReportWindow) {
  const { transactionCount: txnCount, netSales } = sales;
  // The change is a plain difference in sales against yesterday up to the same time. The average
  // is rounded to whole centavos, 1000 over 3 sales being 333, and is null before the first sale.
  return {
    txnCount,
    txnDelta: txnCount - (await salesSummary(db, yesterday)).transactionCount,
    avgBasket: txnCount > 0 ? Math.round(netSales / txnCount) : null,
    peakHour: await peakHour(db, today),
  };
}

/** The hour with most sales, the later one of two. */
async function peakHour(db: AppDbTx, { from, to }: ReportWindow) {
  // Times are stored in UTC, so the offset is applied before the hour is taken: 04:00 UTC counts
  // as hour 12.
  const [peak] = await db.all<{ hourStart: number; count: number; value: number }>(
    `SELECT CAST(strftime('%H', transacted_at, ${bizSqlOffset()}) AS INTEGER) AS hourStart, count(*) AS count,
      sum(total_amount) AS value
    FROM pos_transactions WHERE status = 'completed' AND transacted_at >= ? AND transacted_at < ?
    GROUP BY hourStart ORDER BY count DESC, hourStart DESC LIMIT 1`,
    [from, to],
  );
  // Without sales there is no group and hence no row.
  return peak ?? null;
}

/** What the register sold less what was spent, day by day. */
async function trendBlock(db: AppDbTx, days: readonly string[], window: ReportWindow): Promise<Trend[]> {
  // Both series are laid over the same day keys, so one index means the same day in each. A day
  // that only had expenses comes out negative.
  const sold = alignSeries(days, await salesTotalsByDay(db, window));
  const spent = alignSeries(days, await expensesByDay(db, window));
  return days.map((date, index) => ({ date, net: (sold[index] ?? 0) - (spent[index] ?? 0) }));
}

async function monthBlock(db: AppDbTx, month: ReportWindow) {
  // cashIn is net of expenses here as well, so netCash must not have them subtracted again.
  const { cashIn, collected, expenses } = await cashFlow(db, month);
  const { netSales } = await salesSummary(db, month);
  return { sales: netSales, expenses, netCash: cashIn, utangCollected: collected };
}

async function weeklyBlock(db: AppDbTx, now: Date, to: string) {
  // This block covers seven days whatever range the caller asked for.
  const days = rangeDayKeys('7d', now);
  const spent = alignSeries(days, await expensesByDay(db, { from: rangeWindow('7d', now).from, to }));
  return days.map((day, index) => ({ day, expenses: spent[index] ?? 0 }));
}

async function recentSales(db: AppDbTx, limit: number) {
  return (await listSales(db, { limit })).map((sale) => ({
    id: sale.id,
    no: sale.transactionNo,
    at: sale.transactedAt,
    method: sale.method,
    amount: sale.totalAmount,
    items: sale.lineCount,
    customerId: sale.customerId,
  }));
}

/** Whether something was sold that keeps no stock: its cost is unknown, and so missing in the profit. */
async function isPartial(db: AppDbTx, { from, to }: ReportWindow): Promise<boolean> {
  // The text from soldLinesSql is continued with AND, so it has to end inside a WHERE clause.
  // Lines given away at zero don't make the figures partial.
  const { partial } = await readRow<{ partial: number }>(
    db,
    `SELECT EXISTS (
      SELECT 1 FROM ${soldLinesSql('transacted_at >= ?1 AND transacted_at < ?2')}
        AND line_total > 0 AND product_id IN (SELECT id FROM products WHERE is_trackable = 0)
    ) AS partial`,
    [from, to],
  );
  // SQLite has no booleans; EXISTS yields 1 or 0.
  return partial === 1;
}
