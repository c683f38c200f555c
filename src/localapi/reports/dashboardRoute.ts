/*
 * Answers GET /dashboard with the figures of a chosen period, the stock alerts, the latest events
 * and what customers owe. The handler checks the permission, fixes one instant and derives its
 * time windows from it, then runs its reads in turn and shapes the results into a single record.
 * Revenue is read once for the period and the equally long one before it, and split afterwards by
 * day. Sums stay in centavos until the record is built, where pesos converts them.
 */
import type { AppDbTx } from '@/devicedb/AppDb';
import { expiryAlertDays } from '@/devicedb/tenant';
import { requirePermission } from '@/localapi/core/guards';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { lowStockParams } from '@/localapi/stock/lowStock';
import { alignSeries, daysLater, RANGE_DAYS, rangeDayKeys, rangeWindow } from '@/rules/businessTime';
import { pesos } from '@/rules/money';
import type { DashboardRecord } from '@/rules/records/DashboardRecord';

import { justAfter } from './dayRange';
import { expensesByDay } from './expensesByDay';
import { receivablesPosition } from './receivablesPosition';
import { recentActivity, recentCollections } from './recentActivity';
import { revenueSeries, type RevenuePeriod } from './revenueSeries';
import { expiringLots, shortProducts } from './stockAlerts';
import { topProducts } from './topProducts';

export function registerDashboard(router: Router): void {
  router.get('/dashboard', showDashboard);
}

async function showDashboard(context: RouteContext): Promise<DashboardRecord> {
  // Comes first, so that nothing is read for someone who may not see it.
  requirePermission(context, 'dashboard.view');
  const { db, query } = context;
  // Object.hasOwn accepts just the periods listed in RANGE_DAYS; a plain lookup or the in operator
  // would also let 'toString' through. Anything else, such as '1y' or a missing period, becomes
  // '7d'.
  const range = typeof query.period === 'string' && Object.hasOwn(RANGE_DAYS, query.period) ? query.period : '7d';
  // Taken once and handed on, so that the reads agree on what today is even if midnight passes
  // while they run.
  const now = new Date();
  const days = rangeDayKeys(range, now);
  const { from } = rangeWindow(range, now);
  // The end is left out of a window, so it is set just past now to keep a sale of this very
  // moment.
  const to = justAfter(now);
  // As many days back as the period has: for the week from 24 February the earlier one starts on
  // the 17th.
  const before = daysLater(from, -days.length);

  // One after the other, so that a sale waits for a single one of them.
  const short = await shortProducts(db, await lowStockParams(db, now));
  const expiry = await expiringLots(db, now, await expiryAlertDays(db));
  // Starts at the earlier period, unlike the expenses and products below, which cover the chosen
  // one only.
  const revenue = await revenueSeries(db, { from: before, to });
  const expenses = await expensesByDay(db, { from, to });
  const products = await topProducts(db, { from, to });
  const collections = await recentCollections(db);
  const activity = await recentActivity(db, now);
  const backup = await readBackup(db);
  const receivables = await receivablesPosition(db, now);
  // A day that is in the list belongs to the period and any other to the one before. This works
  // because the query reaches back no further than that.
  const current = totalsOf(revenue.filter(({ period }) => days.includes(period)));
  const previous = totalsOf(revenue.filter(({ period }) => !days.includes(period)));
  const spent = expenses.reduce((sum, { total }) => sum + total, 0);
  // Days without any revenue are missing in the result, so the series is aligned to the list of
  // days. The chart below picks its values by index and depends on both series having that same
  // order.
  const revenueOfDay = alignSeries(
    days,
    revenue.map(({ period, pos, orders }) => ({ day: period, total: pos + orders })),
  );
  const expensesOfDay = alignSeries(days, expenses);

  // The change is null unless the earlier revenue is above zero, as refunds can bring it to zero
  // or below. 300 after 200 gives 50. Profit here is the money received less the expenses, without
  // the cost of the goods.
  return {
    summary: {
      revenue: {
        current: pesos(current.revenue),
        change_percent: previous.revenue > 0 ? ((current.revenue - previous.revenue) / previous.revenue) * 100 : null,
      },
      expenses: pesos(spent),
      profit: pesos(current.revenue - spent),
      outstanding_ar: pesos(receivables.total),
      pos: { total: pesos(current.pos), total_txns: current.posCount },
      sales: { total_txns: current.posCount + current.arCount },
      orders: { pending: 0 },
      backup,
      receivables_overdue: {
        count: receivables.overdueCount,
        amount: pesos(receivables.week + receivables.older),
        over_30: receivables.over30Count,
      },
      inventory_alerts: {
        low_stock: short.lowCount,
        out_of_stock: short.outCount,
        expiring_soon: expiry.soonCount,
        expired: expiry.expiredCount,
      },
    },
    revenue_chart: {
      data: days.map((period, index) => ({
        period,
        total: pesos(revenueOfDay[index]),
        expenses: pesos(expensesOfDay[index]),
      })),
    },
    top_products: {
      data: products.map(({ product_id, product_name, revenue: earned, qty }) => ({
        product_id,
        product_name,
        total_revenue: pesos(earned),
        total_qty: qty,
      })),
    },
    recent_collections: { data: collections },
    recent_activity: { data: activity },
    inventory_alerts: {
      out_of_stock: short.out,
      low_stock: short.low,
      near_expiry: expiry.lots,
    },
    outstanding_ar: {
      total_outstanding: pesos(receivables.total),
      aging: [
        { label: 'Current', amount: pesos(receivables.current) },
        { label: '1-7 days', amount: pesos(receivables.week) },
        { label: '8+ days', amount: pesos(receivables.older) },
      ],
      top_unpaid: receivables.topUnpaid.map(({ customer_id, customer_name, balance }) => ({
        customer_id,
        customer_name,
        outstanding: pesos(balance),
      })),
    },
  };
}

function totalsOf(periods: readonly RevenuePeriod[]) {
  const totals = { revenue: 0, pos: 0, posCount: 0, arCount: 0 };
  for (const { pos, posCount, orders, arCount } of periods) {
    // Revenue joins the register with the money from orders, while pos is also kept apart for its
    // own figure.
    totals.revenue += pos + orders;
    totals.pos += pos;
    totals.posCount += posCount;
    totals.arCount += arCount;
  }
  return totals;
}

async function readBackup(db: AppDbTx) {
  // The value is null if no backup time is stored. has_data is 1 as soon as there is one sale or
  // order, whatever its status.
  const [row] = await db.all<{ last_at: string | null; has_data: number }>(
    `SELECT (SELECT value FROM kv WHERE key = 'last_backup_at') AS last_at,
      EXISTS (SELECT 1 FROM pos_transactions) OR EXISTS (SELECT 1 FROM orders) AS has_data`,
  );
  return { last_at: row?.last_at ?? null, has_data: row?.has_data === 1 };
}
