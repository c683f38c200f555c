import type {
  AgingBucket,
  AgingCustomerRow,
  AgingSummary,
  BalanceReportSummary,
  ExpenseCategoryShare,
  ExpenseReportSummary,
  InventoryReportSummary,
  PaymentMethodTotalRow,
  SalesReportSummary,
} from '@/rules/records/ReportRecords';
import { listOf, num, numOrNull, record, rows, str } from '@/rules/wire';

import { readReport } from './readReport';

export type SalesReportModel = ReturnType<typeof mapSalesReport>;
export type ExpenseReportModel = ReturnType<typeof mapExpenseReport>;
export type AgingReportModel = ReturnType<typeof mapAging>;
export type InventorySummaryModel = ReturnType<typeof mapInventorySummary>;
export type BalanceSummary = ReturnType<typeof mapBalanceSummary>;

/** From not yet late to longest overdue. */
export const AGING_BUCKETS: readonly AgingBucket[] = ['current', 'days_31', 'days_61', 'over_90'];

const BUCKET_NAMES = {
  current: '0–30 days',
  days_31: '31–60 days',
  days_61: '61–90 days',
  over_90: 'Over 90 days',
};

/** The days are business days, both whole. */
export async function fetchSalesReport(from: string, to: string): Promise<SalesReportModel> {
  const [sales, methods] = await Promise.all([
    readReport('sales', { from, to }),
    readReport('sales/payment-methods', { from, to }),
  ]);
  return mapSalesReport(sales, methods);
}

/** The filters narrow the figures down, never the split by category. */
export async function fetchExpenseReport(
  from: string,
  to: string,
  { status, search, categoryId }: { status?: string; search?: string; categoryId?: string } = {},
): Promise<ExpenseReportModel> {
  const [summary, categories] = await Promise.all([
    readReport('expenses/summary', { from, to, status, search, category_id: categoryId }),
    readReport('expenses/by-category', { from, to }),
  ]);
  return mapExpenseReport(summary, categories);
}

export async function fetchAgingReport(): Promise<AgingReportModel> {
  const [summary, customers] = await Promise.all([readReport('aging/summary'), readReport('aging/by-customer')]);
  return mapAging(summary, customers);
}

export async function fetchInventorySummary(): Promise<InventorySummaryModel> {
  return mapInventorySummary(await readReport('inventory/summary'));
}

export async function fetchBalanceSummary(): Promise<BalanceSummary> {
  return mapBalanceSummary(await readReport('customers/balances/summary'));
}

export function mapSalesReport(sales: unknown, methods: unknown) {
  const { summary: inside } = record<{ summary: unknown }>(sales);
  const summary = record<SalesReportSummary>(inside ?? sales);
  const breakdown = record(summary.breakdown);
  return {
    grossRevenue: num(summary.gross_revenue),
    collected: num(summary.collected),
    outstanding: num(summary.outstanding),
    invoices: num(summary.total_invoices),
    posSales: num(summary.total_pos),
    arCollections: num(breakdown.ar_collections),
    posRevenue: num(breakdown.pos),
    creditNotesRedeemed: num(record(summary.credit_notes_redeemed).total),
    methods: rows(record<{ methods: PaymentMethodTotalRow[] }>(methods).methods).map((method) => ({
      name: str(method.payment_method_name) ?? 'Other',
      total: num(method.total_amount),
      count: num(method.transaction_count),
    })),
  };
}

export function mapExpenseReport(reply: unknown, categories: unknown) {
  const summary = record<ExpenseReportSummary>(reply);
  return {
    total: num(summary.total_amount),
    pending: num(summary.pending_amount),
    approvedCount: num(summary.approved_count),
    avgPerDay: num(summary.avg_per_day),
    /** In percent; null when there is nothing to compare with. */
    vsPrevious: numOrNull(summary.vs_previous_period),
    categories: rows(record<{ categories: ExpenseCategoryShare[] }>(categories).categories).map((category) => ({
      name: str(category.category_name) ?? 'Uncategorized',
      total: num(category.total_amount),
      count: num(category.count),
      pct: num(category.percentage),
    })),
  };
}

export function mapAging(reply: unknown, customers: unknown) {
  const summary = record<AgingSummary>(reply);
  return {
    buckets: AGING_BUCKETS.map((bucket) => {
      const { amount, count } = record<AgingSummary[AgingBucket]>(summary[bucket]);
      return { label: BUCKET_NAMES[bucket], amount: num(amount), count: num(count) };
    }),
    total: num(record(summary.total).amount),
    customers: listOf<AgingCustomerRow>(customers)
      .map((customer) => ({
        name: str(customer.customer_name) ?? 'Customer',
        total: num(customer.total),
        overdue: num(customer.days_31) + num(customer.days_61) + num(customer.over_90),
      }))
      .sort((a, b) => b.total - a.total),
  };
}

export function mapInventorySummary(reply: unknown) {
  const summary = record<InventoryReportSummary>(reply);
  return {
    products: num(summary.total_products),
    skus: num(summary.total_skus),
    lowStock: num(summary.low_stock_count),
    outOfStock: num(summary.out_of_stock_count),
    nearExpiry: num(summary.near_expiry_count),
    stockValue: num(summary.total_stock_value),
  };
}

export function mapBalanceSummary(reply: unknown) {
  const summary = record<BalanceReportSummary>(reply);
  const buckets = record(summary.buckets);
  return {
    total: num(summary.total_outstanding),
    customers: num(summary.customer_count),
    buckets: AGING_BUCKETS.map((bucket) => num(buckets[bucket])),
  };
}
