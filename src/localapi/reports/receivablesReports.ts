import { givenFilters } from '@/localapi/core/givenFilters';
import { requirePermission } from '@/localapi/core/guards';
import { firstParam, likePattern, metaPage, pageParams, str } from '@/localapi/core/params';
import { countRows, readMetaPage } from '@/localapi/core/readPage';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { type Centavos, type Pesos, pesos } from '@/rules/money';
import type {
  AgingBucket,
  AgingCustomerRow,
  AgingInvoiceRow,
  AgingSummary,
  BalanceReportSummary,
  CustomerBalanceRow,
} from '@/rules/records/ReportRecords';

import { addUp } from './addUp';
import { AGING_ORDERS, readOpenOrders, readShownOrders, SHOWN_AGING_ORDERS } from './agingOrders';
import { owingCustomersSql, readOwingAccounts } from './customerBalances';
import { inGroupSql, readByCustomers } from './customerGroups';
import { nameFoundSql } from './foundCustomers';

const BUCKETS = ['current', 'days_31', 'days_61', 'over_90'] as const;

/** The columns of what is owed, with its `bucket`. */
const WITH_BUCKET = `SELECT *, CASE
    WHEN days_overdue > 90 THEN 'over_90' WHEN days_overdue > 60 THEN 'days_61'
    WHEN days_overdue > 30 THEN 'days_31' ELSE 'current'
  END AS bucket`;

/** For FROM: what is owed at ?1 by the open orders ?2. */
const AGING = `(${WITH_BUCKET} FROM ${AGING_ORDERS})`;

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

type CustomerBalance = Amounts & Pick<CustomerBalanceRow, 'customer_id' | 'customer_no' | 'phone'> & { name: string };

type AgingOrder = Omit<AgingInvoiceRow, 'invoice_no' | 'issue_date' | 'total' | 'outstanding'> & {
  order_no: string | null;
  order_date: string;
  total: Centavos;
  outstanding: Centavos;
};

export function registerReceivablesReports(router: Router): void {
  router.get('/reports/aging/summary', showAging);
  router.get('/reports/aging/by-customer', listAgingCustomers);
  router.get('/reports/aging/invoices', listAgingOrders);
  router.get('/reports/customers/balances/summary', showBalances);
  router.get('/reports/customers/balances', listBalances);
}

async function showAging(context: RouteContext): Promise<AgingSummary> {
  requirePermission(context, 'reports.read');
  const groups = await readByCustomers<{ bucket: AgingBucket; amount: number; count: number }>(
    context.db,
    `SELECT bucket, sum(outstanding) AS amount, count(*) AS count FROM ${AGING} GROUP BY bucket`,
    [now(), await readOpenOrders(context.db)],
  );
  const rows = groups.flat();
  const figures = (buckets: typeof rows) => ({
    amount: pesos(buckets.reduce((sum, { amount }) => sum + amount, 0)),
    count: buckets.reduce((sum, { count }) => sum + count, 0),
  });
  const of = (name: AgingBucket) => figures(rows.filter(({ bucket }) => bucket === name));
  return {
    current: of('current'),
    days_31: of('days_31'),
    days_61: of('days_61'),
    over_90: of('over_90'),
    total: figures(rows),
  };
}

/** Customers with the same name share a row. */
async function listAgingCustomers(context: RouteContext): Promise<{ data: AgingCustomerRow[] }> {
  requirePermission(context, 'reports.read');
  const sums = BUCKETS.map((name) => `total(outstanding) FILTER (WHERE bucket = '${name}') AS ${name}`);
  const groups = await readByCustomers<Amounts & { customer_name: string }>(
    context.db,
    `SELECT customer_name, ${sums.join(', ')}, sum(outstanding) AS total FROM ${AGING} GROUP BY customer_name`,
    [now(), await readOpenOrders(context.db)],
  );
  const byName = new Map<string, Amounts>();
  for (const { customer_name: name, ...amounts } of groups.flat()) {
    byName.set(name, addUp(byName.get(name) ?? NOTHING_OWED, [amounts]));
  }
  const customers = [...byName].sort(([a, { total }], [b, other]) => other.total - total || (a < b ? -1 : 1));
  return { data: customers.map(([name, amounts]) => Object.assign({ customer_name: name }, inPesos(amounts))) };
}

/** Open orders, and debts outside of orders, in the order of their due dates. */
async function listAgingOrders(context: RouteContext) {
  requirePermission(context, 'reports.read');
  const { db, query } = context;
  const search = str(firstParam(query.search));
  const filters = givenFilters([
    [
      `concat_ws(char(10), order_no, customer_name, (SELECT customer_no FROM customers WHERE id = customer_id))
        LIKE ? ESCAPE '!'`,
      search && likePattern(search),
    ],
    ['bucket = ?', str(firstParam(query.bucket))],
  ]);
  const { page, perPage } = pageParams(query);
  const skipped = (page - 1) * perPage;
  // A group may hold all of the orders up to the end of the page.
  const groups = await readByCustomers<AgingOrder & { found: number }>(
    db,
    `SELECT *, count(*) OVER () AS found FROM (${WITH_BUCKET} FROM ${SHOWN_AGING_ORDERS}) WHERE ${filters.where}
    ORDER BY due_date, order_no, id LIMIT ?`,
    [now(), await readShownOrders(db)],
    [...filters.params, skipped + perPage],
  );
  const total = groups.reduce((sum, [first]) => sum + (first?.found ?? 0), 0);
  const orders = groups
    .flat()
    .sort(byDueDate)
    .slice(skipped, skipped + perPage);
  return metaPage(orders.map(agingInvoiceRow), total, page, perPage);
}

/** As SQL sorts by `due_date, order_no, id`. */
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
    bucket: order.bucket,
  };
}

async function showBalances(context: RouteContext): Promise<BalanceReportSummary> {
  requirePermission(context, 'reports.read');
  const sums = [...BUCKETS, 'total'].map((name) => `total(${name}) AS ${name}`);
  const groups = await readByCustomers<Amounts & { count: number }>(
    context.db,
    `SELECT ${sums.join(', ')}, count(*) AS count FROM ${balancesSql(`AND ${inGroupSql('id')}`)}`,
    [now(), await readOwingAccounts(context.db)],
  );
  const { count, ...amounts } = addUp({ ...NOTHING_OWED, count: 0 }, groups.flat());
  const { total, ...buckets } = inPesos(amounts);
  return { total_outstanding: total, customer_count: count, buckets };
}

/** The customer who owes most comes first. */
async function listBalances(context: RouteContext) {
  requirePermission(context, 'reports.read');
  const { db, query } = context;
  const pattern = likePattern(str(firstParam(query.search)) ?? '');
  const balances = balancesSql(`AND ${nameFoundSql('?3')} ORDER BY current_balance DESC, name, id LIMIT ?4 OFFSET ?5`);
  const page = await readMetaPage<CustomerBalance>(db, query, {
    total: await countRows(db, `customers WHERE current_balance > 0 AND ${nameFoundSql('?')}`, [pattern]),
    sql: `SELECT * FROM ${balances} ORDER BY total DESC, name, customer_id`,
    params: [now(), await readOwingAccounts(db), pattern],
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

function now(): string {
  return new Date().toISOString();
}
