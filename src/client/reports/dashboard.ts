import { api } from '@/client/http/api';
import { branchParam } from '@/client/session/branchParam';
import { formatDate } from '@/rules/displayPrefs';
import { isObject } from '@/rules/jsonObject';
import type { DashboardRecord, DashboardSummary as SummaryRecord, StockAlert } from '@/rules/records/DashboardRecord';
import { num, record, rows, str, text, type Untrusted } from '@/rules/wire';

export type DashboardPeriod = '7d' | '30d' | '90d';

export type DashboardSummary = ReturnType<typeof mapDashboard>;
export type DashboardModel = ReturnType<typeof mapDashboardAll>;

const ALERT_LISTS = ['out_of_stock', 'low_stock', 'near_expiry'] as const;

export async function fetchDashboard(period: DashboardPeriod): Promise<DashboardModel> {
  const { data } = await api.get<unknown>('/dashboard', { params: { period, ...branchParam() } });
  return mapDashboardAll(data);
}

export function mapDashboard(reply: unknown) {
  const summary = record<SummaryRecord>(reply);
  const revenue = record(summary.revenue);
  const pos = record(summary.pos);
  const stock = record(summary.inventory_alerts);
  const overdue = record(summary.receivables_overdue);
  const change = revenue.change_percent ?? null;
  return {
    revenue: num(revenue.current),
    changePercent: change === null ? null : num(change),
    expenses: num(summary.expenses),
    profit: num(summary.profit),
    outstandingAr: num(summary.outstanding_ar),
    posSales: num(pos.total),
    posTxns: num(pos.total_txns),
    salesTxns: num(record(summary.sales).total_txns),
    pendingOrders: num(record(summary.orders).pending),
    lowStock: num(stock.low_stock),
    outOfStock: num(stock.out_of_stock),
    expiringSoon: num(stock.expiring_soon),
    expired: num(stock.expired),
    overdueCount: num(overdue.count),
    overdueAmount: num(overdue.amount),
    overdue30Count: num(overdue.over_30),
    backup: isObject(summary.backup) ? mapBackup(summary.backup) : null,
  };
}

function mapBackup(backup: Untrusted<NonNullable<SummaryRecord['backup']>>) {
  return { lastAt: str(backup.last_at), hasData: !!backup.has_data };
}

export function mapDashboardAll(reply: unknown) {
  const blocks = record<DashboardRecord>(reply);
  const owed = record(blocks.outstanding_ar);
  const alerts = record(blocks.inventory_alerts);
  return {
    ...mapDashboard(blocks.summary),
    chart: rows(record(blocks.revenue_chart).data).map((day) => ({
      period: text(day.period),
      revenue: num(day.total),
      expenses: num(day.expenses),
    })),
    topProducts: rows(record(blocks.top_products).data).map((product) => ({
      id: text(product.product_id),
      name: text(product.product_name),
      revenue: num(product.total_revenue),
      qty: num(product.total_qty),
    })),
    collections: rows(record(blocks.recent_collections).data).map((collection) => ({
      reference: text(collection.reference),
      label: text(collection.label),
      status: text(collection.status),
      amount: num(collection.amount),
      tone: collection.status_color === 'amber' ? ('warning' as const) : ('success' as const),
      date: str(collection.date),
      drawerSource: str(collection.drawer_source),
      drawerId: str(collection.drawer_id),
    })),
    activity: rows(record(blocks.recent_activity).data).map((event) => ({
      title: text(event.title),
      type: text(event.type),
      color: text(event.color),
      subtitle: str(event.subtitle),
      occurredAt: str(event.occurred_at),
      reference: str(event.reference),
      url: str(event.url),
      drawerSource: str(event.drawer_source),
      drawerId: str(event.drawer_id),
    })),
    inventoryAlerts: ALERT_LISTS.flatMap((type) =>
      rows(alerts[type]).map((alert) => ({
        type,
        name: alertName(alert),
        detail: alertDetail(type, alert),
      })),
    ),
    ar: {
      total: num(owed.total_outstanding),
      aging: rows(owed.aging).map((bucket) => ({
        label: text(bucket.label),
        amount: num(bucket.amount),
      })),
      topUnpaid: rows(owed.top_unpaid).map((customer) => ({
        customerId: str(customer.customer_id),
        name: str(customer.customer_name) ?? 'Customer',
        outstanding: num(customer.outstanding),
      })),
    },
  };
}

function alertName(alert: Untrusted<StockAlert>): string {
  return [str(alert.product_name) ?? 'Product', str(alert.variant_name)?.trim()].filter(Boolean).join(' · ');
}

function alertDetail(type: (typeof ALERT_LISTS)[number], alert: Untrusted<StockAlert>): string {
  const state = {
    out_of_stock: () => 'Out of stock',
    low_stock: () => `${Number(num(alert.qty_on_hand).toFixed(2))} left`,
    near_expiry: () => expiry(alert),
  };
  return [str(alert.warehouse_name)?.trim(), state[type]()].filter(Boolean).join(' · ');
}

function expiry(alert: Untrusted<StockAlert>): string {
  const date = formatDate(str(alert.expiry_date)?.slice(0, 10)) || 'soon';
  const days = alert.days_until_expiry ?? null;
  return days === null ? `Expires ${date}` : `Expires ${date} · ${num(days)}d`;
}
