import type { AppDbTx } from '@/devicedb/AppDb';
import { requirePermission } from '@/localapi/core/guards';
import { readInParts } from '@/localapi/core/longTables';
import { dayWindow, firstParam, likePattern, slicePage, str, type PageEnvelope } from '@/localapi/core/params';
import { countRows, readPage } from '@/localapi/core/readPage';
import type { Query, RouteContext, Router } from '@/localapi/core/Router';
import { shownCreditAction, shownReason } from '@/localapi/orders/returnRequest';
import { type Centavos, pesos } from '@/rules/money';
import type { ReturnListRow } from '@/rules/records/ReturnRecord';

/** A return's place in the table of its kind. */
interface Found {
  source: 'order' | 'pos';
  position: number;
  at: string;
}

type ReturnRow = Omit<ReturnListRow, 'total_return_value'> & { total_return_value: Centavos };

/**
 * The tables of returns, and what a search for ?4 covers besides their numbers and customers. Sales and orders are
 * looked up one by one, because there are far more of them than returns.
 */
const SOURCES = [
  {
    name: 'order',
    table: 'order_returns',
    at: 'ifnull(requested_at, created_at)',
    status: 'status',
    matches: "(SELECT order_no FROM orders WHERE orders.id = order_id) LIKE ?4 ESCAPE '!'",
  },
  {
    name: 'pos',
    table: 'pos_returns',
    at: 'created_at',
    status: "'completed'",
    matches: `(SELECT concat_ws(char(10), transaction_no, iif(customer_id IS NULL, ifnull(customer_name, 'Walk-in'), NULL))
      FROM pos_transactions sales WHERE sales.id = sale_id) LIKE ?4 ESCAPE '!'`,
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
  const { data: found, current_page, last_page, per_page, total } = await findReturns(db, query);
  const rows = await db.all<ReturnRow>(
    `SELECT source, ifnull(orders_back.id, sales_back.id) AS id,
      coalesce(orders_back.return_no, sales_back.return_no, '') AS return_no,
      ifnull(order_no, transaction_no) AS reference_no, ifnull(order_id, sale_id) AS reference_id,
      coalesce(customers.name, sales.customer_name, 'Walk-in') AS customer_name,
      ifnull(orders_back.reason, sales_back.reason) AS reason, ifnull(credit_action, refund_method) AS credit_action,
      ifnull(amount, refund_amount) AS total_return_value, ifnull(orders_back.status, 'completed') AS status,
      at AS requested_at
    FROM (
      SELECT key, value ->> 'source' AS source, value ->> 'position' AS position, value ->> 'at' AS at FROM json_each(?)
    )
    LEFT JOIN order_returns orders_back ON source = 'order' AND orders_back.rowid = position
    LEFT JOIN pos_returns sales_back ON source = 'pos' AND sales_back.rowid = position
    LEFT JOIN orders ON orders.id = order_id
    LEFT JOIN pos_transactions sales ON sales.id = sale_id
    LEFT JOIN customers ON customers.id = ifnull(orders_back.customer_id, sales_back.customer_id)
    -- Approving a request deletes it, which may just have happened.
    WHERE ifnull(orders_back.id, sales_back.id) IS NOT NULL
    ORDER BY key`,
    [JSON.stringify(found)],
  );
  return { data: rows.map(listedReturn), current_page, last_page, per_page, total };
}

async function findReturns(db: AppDbTx, query: Query): Promise<PageEnvelope<Found>> {
  const { from = '', to = '9' } = dayWindow(query.from, query.to);
  const search = str(firstParam(query.search));
  const params = [from, to, str(firstParam(query.status))];
  const returns = SOURCES.map(({ name, table, at, status }) => {
    const where = `${at} >= ?1 AND ${at} < ?2 AND (?3 IS NULL OR ${status} = ?3)`;
    return `SELECT '${name}' AS source, rowid AS position, ${at} AS at FROM ${table} WHERE ${where}`;
  });
  if (!search) {
    // Only as many of each kind as the page can need.
    const newest = returns.map((sql) => `SELECT * FROM (${sql} ORDER BY at DESC, position DESC LIMIT ?4 + ?5)`);
    return readPage<Found>(db, query, {
      total: await countRows(db, `(${returns.join(' UNION ALL ')})`, params),
      sql: `${newest.join(' UNION ALL ')} ORDER BY at DESC, source, position DESC LIMIT ?4 OFFSET ?5`,
      params,
    });
  }
  const found = SOURCES.map(({ table, matches }, index) => {
    const named = "customer_id IN (SELECT id FROM customers WHERE name LIKE ?4 ESCAPE '!')";
    const sql = `${returns[index]} AND (return_no LIKE ?4 ESCAPE '!' OR ${named} OR ${matches}) AND rowid > ?5 AND rowid <= ?6`;
    return readInParts<Found>(db, table, sql, [...params, likePattern(search)], SEARCHED_AT_ONCE);
  });
  return slicePage((await Promise.all(found)).flat().sort(compareReturns), query);
}

/** Newest first, as in SQL. */
function compareReturns(a: Found, b: Found): number {
  if (a.at !== b.at) return a.at < b.at ? 1 : -1;
  return a.source === b.source ? b.position - a.position : a.source < b.source ? -1 : 1;
}

function listedReturn(row: ReturnRow): ReturnListRow {
  return {
    ...row,
    reason: shownReason(row.reason),
    credit_action: shownCreditAction(row.credit_action),
    total_return_value: pesos(row.total_return_value),
  };
}
