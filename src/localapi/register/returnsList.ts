import type { AppDbTx } from '@/devicedb/AppDb';
import { requirePermission } from '@/localapi/core/guards';
import { readInParts } from '@/localapi/core/longTables';
import { dayWindow, firstParam, likePattern, metaPage, pageParams, str } from '@/localapi/core/params';
import type { Query, RouteContext, Router } from '@/localapi/core/Router';
import { shownCreditAction, shownReason } from '@/localapi/orders/returnRequest';
import { pesos } from '@/rules/money';
import type { ReturnListRow } from '@/rules/records/ReturnRecord';

/**
 * The tables of returns, and what a search for ?3 covers besides their numbers and customers. Sales and orders are
 * looked up one by one, because there are far more of them than returns.
 */
const SOURCES = [
  {
    name: 'order',
    table: 'order_returns',
    at: 'ifnull(requested_at, created_at)',
    status: 'status',
    matches: "(SELECT order_no FROM orders WHERE orders.id = order_id) LIKE ?3 ESCAPE '!'",
  },
  {
    name: 'pos',
    table: 'pos_returns',
    at: 'created_at',
    status: "'completed'",
    matches: `(SELECT concat_ws(char(10), transaction_no, iif(customer_id IS NULL, ifnull(customer_name, 'Walk-in'), NULL))
      FROM pos_transactions sales WHERE sales.id = sale_id) LIKE ?3 ESCAPE '!'`,
  },
];

/** A cheap phone looks up the sales or orders of this many returns in less than 100 milliseconds. */
const SEARCHED_AT_ONCE = 150;

export function registerReturnsList(router: Router): void {
  router.get('/returns', listReturns);
}

/** The returns of register sales and of orders in one list, newest first. */
async function listReturns(context: RouteContext) {
  requirePermission(context, 'orders.return', 'orders.read', 'pos.transactions.return', 'pos.transactions.read');
  const { db, query } = context;
  const { page, perPage } = pageParams(query);
  const { found, params } = await findReturns(db, query);
  const rows = await db.all<ReturnListRow & { total: number }>(
    `WITH found AS MATERIALIZED (${found.returns})
    SELECT counted.total, source, ifnull(orders_back.id, sales_back.id) AS id,
      coalesce(orders_back.return_no, sales_back.return_no, '') AS return_no,
      ifnull(order_no, transaction_no) AS reference_no, ifnull(order_id, sale_id) AS reference_id,
      coalesce(customers.name, sales.customer_name, 'Walk-in') AS customer_name,
      ifnull(orders_back.reason, sales_back.reason) AS reason, ifnull(credit_action, refund_method) AS credit_action,
      ifnull(amount, refund_amount) AS total_return_value, ifnull(orders_back.status, 'completed') AS status,
      at AS requested_at
    FROM (SELECT ${found.total} AS total) AS counted
    LEFT JOIN (SELECT * FROM found ORDER BY at DESC, source, position DESC LIMIT ?5 OFFSET ?6) AS page
    LEFT JOIN order_returns orders_back ON source = 'order' AND orders_back.rowid = position
    LEFT JOIN pos_returns sales_back ON source = 'pos' AND sales_back.rowid = position
    LEFT JOIN orders ON orders.id = order_id
    LEFT JOIN pos_transactions sales ON sales.id = sale_id
    LEFT JOIN customers ON customers.id = ifnull(orders_back.customer_id, sales_back.customer_id)
    ORDER BY at DESC, source, position DESC`,
    [...params, perPage, (page - 1) * perPage],
  );
  const listed: ReturnListRow[] = [];
  let total = 0;
  for (const { total: counted, ...row } of rows) {
    total = counted;
    // A page beyond the last one only has the total.
    if (row.id !== null) listed.push(listedReturn(row));
  }
  const { data, meta } = metaPage(listed, total, page, perPage);
  return { data, ...meta };
}

/** The SQL that finds returns and counts them, with the values of ?1 to ?4. */
async function findReturns(db: AppDbTx, query: Query) {
  const days = dayWindow(query.from, query.to);
  const { from = '', to = '9' } = days;
  const search = str(firstParam(query.search));
  const wanted = str(firstParam(query.status));
  const params = [from, to, search && likePattern(search), wanted];
  const returns = SOURCES.map(({ name, table, at, status, matches }) => {
    const where = [
      'from' in days || 'to' in days ? `${at} >= ?1 AND ${at} < ?2` : 'TRUE',
      wanted && `${status} = ?4`,
      search && `(return_no LIKE ?3 ESCAPE '!' OR customer_id IN (${NAMED}) OR ${matches})`,
    ];
    const conditions = where.filter(Boolean).join(' AND ');
    return {
      table,
      sql: `SELECT '${name}' AS source, rowid AS position, ${at} AS at FROM ${table} WHERE ${conditions}`,
    };
  });
  if (!search) return { found: readNewest(returns.map(({ sql }) => sql)), params };
  const found = returns.map(({ table, sql }) =>
    readInParts(db, table, `${sql} AND rowid > ?5 AND rowid <= ?6`, params, SEARCHED_AT_ONCE),
  );
  return { found: FOUND, params: [JSON.stringify((await Promise.all(found)).flat()), null, null, null] };
}

const NAMED = "SELECT id FROM customers WHERE name LIKE ?3 ESCAPE '!'";

/** A search has already read all returns. What it found is the JSON text ?1. */
const FOUND = {
  returns: `SELECT value ->> 'source' AS source, value ->> 'position' AS position, value ->> 'at' AS at
    FROM json_each(?1)`,
  total: '(SELECT count(*) FROM found)',
};

/** Only as many of each kind as the page can need. */
function readNewest(returns: readonly string[]) {
  const newest = returns.map((sql) => `SELECT * FROM (${sql} ORDER BY at DESC, position DESC LIMIT ?5 + ?6)`);
  const counts = returns.map((sql) => `(SELECT count(*) FROM (${sql}))`);
  return { returns: newest.join(' UNION ALL '), total: counts.join(' + ') };
}

function listedReturn(row: ReturnListRow): ReturnListRow {
  return {
    ...row,
    reason: shownReason(row.reason),
    credit_action: shownCreditAction(row.credit_action),
    total_return_value: pesos(row.total_return_value),
  };
}
