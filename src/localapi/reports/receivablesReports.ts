import { requirePermission } from '@/localapi/core/guards';
import { firstParam, likePattern, metaPage, slicePage, trimmed } from '@/localapi/core/params';
import { countRows, readMetaPage } from '@/localapi/core/readPage';
import { readInParts } from '@/localapi/core/readInParts';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { nameFoundSql } from '@/localapi/customers/foundCustomers';
import { DEBT_SQL } from '@/localapi/customers/aging';
import { daysLater } from '@/rules/businessTime';
import { type Centavos, type Pesos, pesos } from '@/rules/money';
import type {
  AgingBucket,
  AgingCustomerRow,
  AgingInvoiceRow,
  AgingSummary,
  BalanceReportSummary,
  CustomerBalanceRow,
} from '@/rules/records/ReportRecords';

import { readAgingOrders, takeLatest, type AgingOrder } from './agingOrders';
import { owingCustomersSql } from './customerBalances';

const BUCKETS = ['current', 'days_31', 'days_61', 'over_90'] as const;

/** For FROM: the same customers with the buckets of these reports. */
function balancesSql(chosen: string): string {
  return `(
    SELECT customer_id, customer_no, name, phone, balance AS total, current + d1_30 AS current, d31_60 AS days_31,
      d61_90 AS days_61, over_90
    FROM ${owingCustomersSql(chosen)}
  )`;
}

type Amounts = Record<AgingBucket | 'total', Centavos>;

const NOTHING_OWED: Amounts = { current: 0, days_31: 0, days_61: 0, over_90: 0, total: 0 };

/** Something charged to a customer's account. Its bucket is a position in BUCKETS. */
type Charge = [customerId: string, debit: Centavos, bucket: 0 | 1 | 2 | 3];

type CustomerBalance = Amounts & Pick<CustomerBalanceRow, 'customer_id' | 'customer_no' | 'phone'> & { name: string };

export function registerReceivablesReports(router: Router): void {
  router.get('/reports/aging/summary', showAging);
  router.get('/reports/aging/by-customer', listAgingCustomers);
  router.get('/reports/aging/invoices', listAgingOrders);
  router.get('/reports/customers/balances/summary', showBalances);
  router.get('/reports/customers/balances', listBalances);
}

async function showAging(context: RouteContext): Promise<AgingSummary> {
  requirePermission(context, 'reports.read');
  const orders = await readAgingOrders(context.db, new Date());
  const of = (name: AgingBucket) => figuresOf(orders.filter((order) => bucketOf(order) === name));
  return {
    current: of('current'),
    days_31: of('days_31'),
    days_61: of('days_61'),
    over_90: of('over_90'),
    total: figuresOf(orders),
  };
}

function figuresOf(orders: readonly AgingOrder[]): AgingSummary['total'] {
  return { amount: pesos(orders.reduce((sum, { outstanding }) => sum + outstanding, 0)), count: orders.length };
}

/** Customers with the same name share a row. */
async function listAgingCustomers(context: RouteContext): Promise<{ data: AgingCustomerRow[] }> {
  requirePermission(context, 'reports.read');
  const byName = new Map<string, Amounts>();
  for (const order of await readAgingOrders(context.db, new Date())) {
    const amounts = byName.get(order.customer_name) ?? { ...NOTHING_OWED };
    amounts[bucketOf(order)] += order.outstanding;
    amounts.total += order.outstanding;
    byName.set(order.customer_name, amounts);
  }
  const customers = [...byName].sort(([a, { total }], [b, other]) => other.total - total || (a < b ? -1 : 1));
  return { data: customers.map(([name, amounts]) => Object.assign({ customer_name: name }, inPesos(amounts))) };
}

/** Open orders, and debts outside of orders, in the order of their due dates. */
async function listAgingOrders(context: RouteContext) {
  requirePermission(context, 'reports.read');
  const { db, query } = context;
  const bucket = trimmed(firstParam(query.bucket));
  const orders = await readAgingOrders(db, new Date(), trimmed(firstParam(query.search)));
  const found = orders.filter((order) => !bucket || bucketOf(order) === bucket).sort(byDueDate);
  const { data, total, current_page: page, per_page: perPage } = slicePage(found, query);
  return metaPage(data.map(agingInvoiceRow), total, page, perPage);
}

function bucketOf({ days_overdue: days }: AgingOrder): AgingBucket {
  if (days > 90) return 'over_90';
  if (days > 60) return 'days_61';
  return days > 30 ? 'days_31' : 'current';
}

function byDueDate(a: AgingOrder, b: AgingOrder): number {
  for (const column of ['due_date', 'order_no', 'id'] as const) {
    const [first, second] = [a[column] ?? '', b[column] ?? ''];
    if (first !== second) return first < second ? -1 : 1;
  }
  return 0;
}

function agingInvoiceRow(order: AgingOrder): AgingInvoiceRow {
  return {
    id: order.id,
    invoice_no: order.order_no,
    issue_date: order.order_date,
    due_date: order.due_date,
    customer_name: order.customer_name,
    total: pesos(order.total),
    outstanding: pesos(order.outstanding),
    days_overdue: order.days_overdue,
    bucket: bucketOf(order),
  };
}

async function showBalances(context: RouteContext): Promise<BalanceReportSummary> {
  requirePermission(context, 'reports.read');
  const { db } = context;
  const now = new Date();
  const parts = await readInParts<{ charges: string }>(
    db,
    'customer_ar_ledger',
    {},
    `SELECT json_group_array(json_array(customer_id, debit, (due <= ?3) + (due <= ?4) + (due <= ?5))) AS charges
    FROM (
      SELECT *, ifnull(due_date, transaction_date) AS due FROM customer_ar_ledger
      WHERE is_void = 0 AND ${DEBT_SQL} AND transaction_date >= ?1 AND transaction_date < ?2
      ORDER BY transaction_date, created_at, rowid LIMIT -1
    )`,
    [daysLater(now, -31), daysLater(now, -61), daysLater(now, -91)],
  );
  const charges = parts.flatMap((part): Charge[] => JSON.parse(part.charges)).reverse();
  // Read last, so that they include whatever was paid meanwhile.
  const owing = await db.all<{ id: string; balance: Centavos }>(
    'SELECT id, current_balance AS balance FROM customers WHERE current_balance > 0',
  );
  const amounts = { ...NOTHING_OWED, total: owing.reduce((sum, { balance }) => sum + balance, 0) };
  const accounts = new Map(owing.map((account) => [account.id, account]));
  for (const [id, debit, bucket] of charges) {
    const account = accounts.get(id);
    if (account) amounts[BUCKETS[bucket]] += Math.max(0, takeLatest(account, debit));
  }
  const { total, ...buckets } = inPesos(amounts);
  return { total_outstanding: total, customer_count: owing.length, buckets };
}

/** The customer who owes most comes first. */
async function listBalances(context: RouteContext) {
  requirePermission(context, 'reports.read');
  const { db, query } = context;
  const pattern = likePattern(trimmed(firstParam(query.search)) ?? '');
  const balances = balancesSql(`AND ${nameFoundSql('?2')} ORDER BY current_balance DESC, name, id LIMIT ?3 OFFSET ?4`);
  const page = await readMetaPage<CustomerBalance>(db, query, {
    total: await countRows(db, `customers WHERE current_balance > 0 AND ${nameFoundSql('?')}`, [pattern]),
    sql: `SELECT * FROM ${balances} ORDER BY total DESC, name, customer_id`,
    params: [new Date().toISOString(), pattern],
  });
  return { ...page, data: page.data.map(balanceRow) };
}

function balanceRow(customer: CustomerBalance): CustomerBalanceRow {
  const { customer_id, customer_no, name, phone } = customer;
  return { customer_id, customer_no, customer_name: name, phone, ...inPesos(customer) };
}

function inPesos({ current, days_31, days_61, over_90, total }: Amounts): Record<keyof Amounts, Pesos> {
  return {
    current: pesos(current),
    days_31: pesos(days_31),
    days_61: pesos(days_61),
    over_90: pesos(over_90),
    total: pesos(total),
  };
}
