/*
 * Declares the replies behind the report pages: sales, discounts, expenses, stock and what
 * customers owe. There is no logic here, so the compiler checks only the code that builds or reads
 * these shapes, not the data that arrives at run time. Most reports pair a summary with a type for
 * its rows. The on-screen and the printed sales report share one revenue breakdown, and the
 * receivables reports all take their keys from the same set of aging buckets.
 */
import type { Pesos } from '@/rules/money';

/** The reports as replies contain them. Money is in pesos, a day is a business day. */

export interface SalesReportSummary {
  gross_revenue: Pesos;
  collected: Pesos;
  outstanding: Pesos;
  total_invoices: number;
  total_pos: number;
  breakdown: RevenueBreakdown;
  credit_notes_redeemed: { total: Pesos };
}

/**
 * Used by both the summary on screen and the printed one, so a change here reaches both. An
 * optional part is absent rather than zero: add it up with a fallback of 0, or the sum becomes
 * NaN.
 */
interface RevenueBreakdown {
  ar_collections: Pesos;
  pos: Pesos;
  /** Only a server has these. */
  dispensing?: Pesos;
  abc?: Pesos;
}

export interface PaymentMethodTotalRow {
  payment_method_name: string;
  total_amount: Pesos;
  transaction_count: number;
}

/**
 * One type serves all three groupings. A day and a Monday are both plain dates, so the reader has
 * to know which grouping was asked for.
 */
export interface RevenueChartRow {
  /** A day, the Monday of a week, or a month as 2026-03. */
  period: string;
  orders_revenue: Pesos;
  pos_revenue: Pesos;
  total_revenue: Pesos;
}

export interface ArPaymentReportRow {
  group_key: string;
  id: string;
  /**
   * A single string in spite of the plural, so looping over it gives characters and not ids.
   */
  payment_ids: string;
  reference: string;
  datetime: string;
  customer: string;
  applied_to: string;
  invoice_count: number;
  method: string;
  amount: Pesos;
  check_amount: Pesos;
  cash_tendered: Pesos;
  change_amount: Pesos;
  status: string;
}

/** Everything that the printed sales report shows. */
export interface SalesPrintData {
  from: string;
  to: string;
  modules: { invoices: boolean; pos: boolean; pharmacy: boolean; abc: boolean };
  summary: {
    total_revenue: Pesos;
    ar_gross: Pesos;
    order_returns: Pesos;
    pos_gross: Pesos;
    pos_returns: Pesos;
    pos_credit_notes: Pesos;
    loyalty_points_redeemed: Pesos;
    credit_notes_redeemed: Pesos;
    total_invoiced: Pesos;
    outstanding_ar: Pesos;
    no_of_invoices: number;
    no_of_pos: number;
    /** Only a server has these. */
    no_of_dispensing?: number;
    no_of_abc?: number;
    breakdown: RevenueBreakdown;
    total_expenses: Pesos;
    net_profit: Pesos;
  };
  transactions: PrintedSale[];
  returns: PrintedReturn[];
  /**
   * Has the same row type as `returns`, so a row doesn't tell which list it came from. Keep the
   * two apart when passing them on.
   */
  orderReturns: PrintedReturn[];
  ar_payments: PrintedCollection[];
  methods: { label: string; amount: Pesos; percentage: number }[];
}

export interface PrintedSale {
  reference: string;
  datetime: string;
  customer: string;
  user_name: string;
  /**
   * Makes the same distinction as `source_type` in another spelling. The compiler doesn't tie the
   * two together, so whoever builds a row has to set both alike.
   */
  source: 'POS' | 'Order';
  source_type: 'pos' | 'order';
  amount: Pesos;
  paid: Pesos;
  credit_note: Pesos;
  loyalty_points: Pesos;
  payment_status: 'paid' | 'partial' | 'unpaid';
}

export interface PrintedReturn {
  reference: string;
  datetime: string;
  customer: string;
  user_name: string;
  sale_reference: string;
  reason: string;
  amount: Pesos;
}

export interface PrintedCollection {
  reference: string;
  datetime: string;
  customer: string;
  applied_to: string;
  method: string;
  amount: Pesos;
}

export interface DiscountUsageRow {
  transacted_at: string;
  reference_no: string | null;
  source: 'pos' | 'order';
  level: 'transaction' | 'line';
  customer_name: string;
  item_name: string | null;
  discount_type_id: string | null;
  discount_type_name: string;
  id_number: string | null;
  discount_amount: Pesos;
  /**
   * The type admits nothing but null, so filling in a name means widening it first.
   */
  branch_name: null;
}

/** Covers all uses that were found, not only those on the page. */
export interface DiscountReportSummary {
  total_discount: Pesos;
  uses: number;
  by_type: { discount_type_id: string | null; name: string; uses: number; amount: Pesos }[];
}

export interface ExpenseReportSummary {
  total_amount: Pesos;
  pending_amount: Pesos;
  approved_count: number;
  avg_per_day: Pesos;
  /** In percent, or null when there is nothing to compare with. */
  vs_previous_period: number | null;
}

export interface ExpenseCategoryShare {
  category_id: string | null;
  category_name: string;
  total_amount: Pesos;
  count: number;
  percentage: number;
}

export interface ExpenseReportRow {
  id: string;
  expense_no: string | null;
  expense_date: string;
  description: string;
  category_name: string | null;
  total_amount: Pesos;
  /**
   * There is no pending state for a row, although the summary has a `pending_amount`.
   */
  status: 'approved' | 'voided';
}

export interface InventoryReportSummary {
  total_products: number;
  total_skus: number;
  low_stock_count: number;
  out_of_stock_count: number;
  near_expiry_count: number;
  total_stock_value: Pesos;
}

export interface StockReportRow {
  product_id: string;
  product_name: string;
  variant_name: null;
  sku: string | null;
  warehouse_name: string;
  qty_on_hand: number;
  qty_available: number;
  reorder_point: number | null;
  stock_value: Pesos;
  status: 'out' | 'low' | 'ok';
}

export interface NearExpiryRow {
  id: string;
  batch_id: string;
  product_name: string;
  variant_name: null;
  lot_number: string;
  /**
   * Required here, so a lot without an expiry date can't be a row of this report.
   */
  expiry_date: string;
  /** Below 0 once it has expired. */
  days_until_expiry: number;
  remaining_quantity: number;
  warehouse_name: string;
}

/** By days overdue: up to 30 including what is not yet due, up to 60, up to 90, and more. */
export type AgingBucket = 'current' | 'days_31' | 'days_61' | 'over_90';

/**
 * Every key is required: a bucket without invoices still needs its entry, with zeros. A new bucket
 * in the union becomes compulsory here and in the types below.
 */
export type AgingSummary = Record<AgingBucket | 'total', { amount: Pesos; count: number }>;

export type AgingCustomerRow = { customer_name: string } & Record<AgingBucket | 'total', Pesos>;

export interface AgingInvoiceRow {
  id: string;
  invoice_no: string | null;
  issue_date: string;
  due_date: string;
  customer_name: string;
  total: Pesos;
  outstanding: Pesos;
  days_overdue: number;
  /**
   * Follows from the days overdue: 30 is still `current`, 45 is `days_31`, 90 is `days_61` and 91
   * is `over_90`.
   */
  bucket: AgingBucket;
}

export interface BalanceReportSummary {
  total_outstanding: Pesos;
  customer_count: number;
  /**
   * Has no `total` key, unlike the other bucket records; the sum stands in `total_outstanding`.
   */
  buckets: Record<AgingBucket, Pesos>;
}

export type CustomerBalanceRow = {
  customer_id: string;
  customer_no: string | null;
  customer_name: string;
  phone: string | null;
} & Record<AgingBucket | 'total', Pesos>;
