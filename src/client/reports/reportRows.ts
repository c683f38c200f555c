import type {
  AgingInvoiceRow,
  ArPaymentReportRow,
  CustomerBalanceRow,
  DiscountReportSummary,
  DiscountUsageRow,
  ExpenseReportRow as ExpenseRecordRow,
  NearExpiryRow,
  RevenueChartRow,
  StockReportRow as StockRecordRow,
} from '@/rules/records/ReportRecords';
import { listOf, metaPageOf, num, numOrNull, record, rows, str, text, type Page, type Untrusted } from '@/rules/wire';

import { readReport, type ReportQuery } from './readReport';
import { AGING_BUCKETS } from './summaries';

export interface ReportPage<Row> extends Page<Row> {
  perPage: number;
}

export type ChartPoint = ReturnType<typeof mapChart>;
export type ArPaymentRow = ReturnType<typeof mapArPayment>;
export type ExpenseReportRow = ReturnType<typeof mapExpenseRow>;
export type StockReportRow = ReturnType<typeof mapStockRow>;
export type ExpiryReportRow = ReturnType<typeof mapExpiryRow>;
export type AgingReportRow = ReturnType<typeof mapAgingInvoice>;
export type BalanceReportRow = ReturnType<typeof mapBalanceRow>;
export type DiscountReportRow = ReturnType<typeof mapDiscountRow>;
export type DiscountSummary = ReturnType<typeof mapDiscountSummary>;

/** The summary covers all that was found, not only the page. */
export type DiscountReport = ReportPage<DiscountReportRow> & { summary: DiscountSummary };

/** How the revenue of a period is put together. */
export type Grouping = 'daily' | 'weekly' | 'monthly';

/** Which page of a report, and how many rows it holds: 25 on the screen, up to 500 for a print. */
type PageQuery = {
  page?: number;
  perPage?: number;
  search?: string;
};

/** Business days, both whole. */
type PeriodQuery = PageQuery & { from: string; to: string };

export async function fetchSalesChart(from: string, to: string, grouping: Grouping): Promise<ChartPoint[]> {
  const reply = await readReport('sales/chart', { from, to, group_by: grouping });
  return listOf(reply).map(mapChart);
}

export async function fetchArPayments(query: PeriodQuery): Promise<ReportPage<ArPaymentRow>> {
  return reportPage(await readPage('sales/ar-payments', query), mapArPayment);
}

export async function fetchExpenseRows({
  categoryId,
  status,
  ...query
}: PeriodQuery & { status?: string; categoryId?: string }): Promise<ReportPage<ExpenseReportRow>> {
  return reportPage(
    await readPage('expenses/transactions', { ...query, status: unlessAll(status), category_id: categoryId }),
    mapExpenseRow,
  );
}

export async function fetchStockRows({
  status,
  ...query
}: PageQuery & { status?: string }): Promise<ReportPage<StockReportRow>> {
  return reportPage(await readPage('inventory/stock-levels', { ...query, status: unlessAll(status) }), mapStockRow);
}

/** Lots that expire within so many days, and those that have. */
export async function fetchExpiryRows(
  query: Omit<PageQuery, 'search'> & { days: number },
): Promise<ReportPage<ExpiryReportRow>> {
  return reportPage(await readPage('inventory/near-expiry', query), mapExpiryRow);
}

export async function fetchAgingInvoices({
  bucket,
  ...query
}: PageQuery & { bucket?: string }): Promise<ReportPage<AgingReportRow>> {
  return reportPage(await readPage('aging/invoices', { ...query, bucket: unlessAll(bucket) }), mapAgingInvoice);
}

export async function fetchBalanceRows(query: PageQuery): Promise<ReportPage<BalanceReportRow>> {
  return reportPage(await readPage('customers/balances', query), mapBalanceRow);
}

/** A type "manual" stands for discounts without one. */
export async function fetchDiscountReport({
  typeId,
  ...query
}: PeriodQuery & { typeId?: string; source?: string }): Promise<DiscountReport> {
  const reply = await readPage('discounts', { ...query, discount_type_id: typeId });
  return {
    ...reportPage(reply, mapDiscountRow),
    summary: mapDiscountSummary(record<{ summary: unknown }>(reply).summary),
  };
}

function readPage(path: string, { page = 1, perPage = 25, ...filters }: PageQuery & ReportQuery): Promise<unknown> {
  return readReport(path, { ...filters, page, per_page: perPage });
}

function unlessAll(choice?: string): string | undefined {
  return choice === 'all' ? undefined : choice;
}

/** Every row is told its position in the whole list. */
export function reportPage<Sent, Row>(
  reply: unknown,
  mapRow: (row: Untrusted<Sent>, position: number) => Row,
): ReportPage<Row> {
  const page = metaPageOf(reply, (row) => record<Sent>(row));
  const perPage = num(record(record<{ meta: { per_page: number } }>(reply).meta).per_page) || 25;
  const before = (page.page - 1) * perPage;
  return { ...page, perPage, rows: page.rows.map((row, index) => mapRow(row, before + index)) };
}

function mapChart(point: Untrusted<RevenueChartRow>) {
  return {
    /** A day, the Monday of a week, or a month as 2026-03. */
    period: str(point.period) ?? '',
    orders: num(point.orders_revenue),
    pos: num(point.pos_revenue),
    total: num(point.total_revenue),
  };
}

function mapArPayment(payment: Untrusted<ArPaymentReportRow>) {
  const id = text(payment.id);
  return {
    key: str(payment.group_key) ?? id,
    paymentIds: (str(payment.payment_ids) ?? id)
      .split(',')
      .map((part) => part.trim())
      .filter(Boolean),
    reference: str(payment.reference) ?? '—',
    datetime: str(payment.datetime),
    customer: str(payment.customer) ?? 'Customer',
    /** The documents that it paid. */
    appliedTo: str(payment.applied_to) ?? 'On account',
    invoiceCount: num(payment.invoice_count),
    method: str(payment.method) ?? '—',
    amount: num(payment.amount),
    checkAmount: num(payment.check_amount),
    cashTendered: num(payment.cash_tendered),
    change: num(payment.change_amount),
    status: str(payment.status),
  };
}

function mapExpenseRow(expense: Untrusted<ExpenseRecordRow>) {
  return {
    id: text(expense.id),
    no: str(expense.expense_no) ?? '—',
    /** A business day. */
    date: str(expense.expense_date),
    description: str(expense.description) ?? 'Expense',
    category: str(expense.category_name) ?? 'Uncategorized',
    total: num(expense.total_amount),
    status: (str(expense.status) ?? 'pending').toLowerCase(),
  };
}

function mapStockRow(level: Untrusted<StockRecordRow>, position: number) {
  const sku = str(level.sku);
  const warehouse = str(level.warehouse_name);
  const status: 'out' | 'low' | 'ok' = level.status === 'out' || level.status === 'low' ? level.status : 'ok';
  return {
    key: `${sku ?? str(level.product_name) ?? 'p'}-${warehouse ?? ''}-${position}`,
    name: productName(level),
    sku,
    warehouse,
    onHand: num(level.qty_on_hand),
    available: num(level.qty_available),
    reorder: numOrNull(level.reorder_point),
    /** At cost. */
    value: num(level.stock_value),
    status,
  };
}

function mapExpiryRow(lot: Untrusted<NearExpiryRow>) {
  return {
    id: text(lot.id) || text(lot.batch_id),
    name: productName(lot),
    lot: str(lot.lot_number) ?? '—',
    expiry: str(lot.expiry_date),
    /** Below 0 once it has expired. */
    daysLeft: num(lot.days_until_expiry),
    remaining: num(lot.remaining_quantity),
    warehouse: str(lot.warehouse_name),
  };
}

function productName({ product_name: name, variant_name: variant }: Untrusted<NearExpiryRow>): string {
  return [str(name) ?? 'Product', str(variant)].filter(Boolean).join(' · ');
}

function mapAgingInvoice(document: Untrusted<AgingInvoiceRow>) {
  return {
    id: text(document.id),
    invoiceNo: str(document.invoice_no) ?? '—',
    issueDate: str(document.issue_date),
    dueDate: str(document.due_date),
    customer: str(document.customer_name) ?? 'Customer',
    total: num(document.total),
    outstanding: num(document.outstanding),
    /** Below 0 while it isn't due yet. */
    daysOverdue: num(document.days_overdue),
    bucket: AGING_BUCKETS.find((bucket) => bucket === document.bucket) ?? 'current',
  };
}

function mapBalanceRow(customer: Untrusted<CustomerBalanceRow>, position: number) {
  const no = str(customer.customer_no);
  return {
    key: `${no ?? 'c'}-${position}`,
    customerId: str(customer.customer_id),
    no,
    name: str(customer.customer_name) ?? 'Customer',
    phone: str(customer.phone),
    /** Of the four ages, the youngest first. */
    buckets: AGING_BUCKETS.map((bucket) => num(customer[bucket])),
    total: num(customer.total),
  };
}

function mapDiscountRow(use: Untrusted<DiscountUsageRow>, position: number) {
  const reference = str(use.reference_no);
  const level = use.level === 'transaction' || use.level === 'line' ? use.level : '';
  return {
    key: `${reference ?? 'd'}-${level}-${position}`,
    date: str(use.transacted_at),
    reference: reference ?? '—',
    source: use.source === 'order' ? ('order' as const) : ('pos' as const),
    customer: str(use.customer_name) ?? 'Walk-in',
    /** Null for a discount on all that was bought. */
    item: str(use.item_name),
    /** Null for one without a type. */
    typeId: str(use.discount_type_id),
    type: str(use.discount_type_name) ?? 'Manual',
    /** Of a senior citizen or a person with a disability. */
    idNumber: str(use.id_number),
    branch: str(use.branch_name),
    amount: num(use.discount_amount),
  };
}

function mapDiscountSummary(reply: unknown) {
  const summary = record<DiscountReportSummary>(reply);
  return {
    total: num(summary.total_discount),
    uses: num(summary.uses),
    byType: rows(summary.by_type).map((type) => ({
      typeId: str(type.discount_type_id),
      name: str(type.name) ?? 'Manual',
      uses: num(type.uses),
      amount: num(type.amount),
    })),
  };
}
