import { givenFilters } from '@/localapi/core/givenFilters';
import { requirePermission } from '@/localapi/core/guards';
import { dayWindow, firstParam, likePattern, str } from '@/localapi/core/params';
import { countRows, readPage } from '@/localapi/core/readPage';
import type { Query, RouteContext, Router } from '@/localapi/core/Router';
import { shownCreditAction, shownReason } from '@/localapi/orders/returnRequest';
import { pesos } from '@/rules/money';
import type { ReturnListRow } from '@/rules/ReturnRecord';

/** Where returns are kept, with what the list is filtered by. */
const SOURCES = [
  {
    name: 'order',
    table: 'order_returns',
    at: 'ifnull(requested_at, created_at)',
    status: 'status',
    words: `(SELECT concat_ws(char(10), return_no, order_no, customers.name)
      FROM orders LEFT JOIN customers ON customers.id = order_returns.customer_id
      WHERE orders.id = order_id)`,
  },
  {
    name: 'pos',
    table: 'pos_returns',
    at: 'created_at',
    status: "'completed'",
    words: `(SELECT concat_ws(char(10), return_no, transaction_no, coalesce(customers.name, customer_name, 'Walk-in'))
      FROM pos_transactions sales LEFT JOIN customers ON customers.id = sales.customer_id
      WHERE sales.id = sale_id)`,
  },
];

export function registerReturnsList(router: Router): void {
  router.get('/returns', listReturns);
}

/** The returns of register sales and of orders in one list, newest first. */
async function listReturns(context: RouteContext) {
  requirePermission(context, 'orders.return', 'orders.read', 'pos.transactions.return', 'pos.transactions.read');
  const { db, query } = context;
  const { sql: found, params } = foundReturns(query);
  const { data, current_page, last_page, per_page, total } = await readPage<ReturnListRow>(db, query, {
    total: await countRows(db, `(${found})`, params),
    params,
    sql: `SELECT ifnull(orders_back.id, sales_back.id) AS id, source,
        coalesce(orders_back.return_no, sales_back.return_no, '') AS return_no,
        ifnull(order_no, transaction_no) AS reference_no, ifnull(order_id, sale_id) AS reference_id,
        coalesce(customers.name, sales.customer_name, 'Walk-in') AS customer_name,
        ifnull(orders_back.reason, sales_back.reason) AS reason,
        ifnull(credit_action, refund_method) AS credit_action,
        ifnull(amount, refund_amount) AS total_return_value,
        ifnull(orders_back.status, 'completed') AS status, at AS requested_at
      FROM (SELECT * FROM (${found}) ORDER BY at DESC, source, position DESC LIMIT ? OFFSET ?) AS page
      LEFT JOIN order_returns orders_back ON source = 'order' AND orders_back.rowid = position
      LEFT JOIN pos_returns sales_back ON source = 'pos' AND sales_back.rowid = position
      LEFT JOIN orders ON orders.id = order_id
      LEFT JOIN pos_transactions sales ON sales.id = sale_id
      LEFT JOIN customers ON customers.id = ifnull(orders_back.customer_id, sales.customer_id)
      ORDER BY at DESC, source, position DESC`,
  });
  return { data: data.map((row) => listedReturn(row)), current_page, last_page, per_page, total };
}

function foundReturns(query: Query) {
  const { from, to } = dayWindow(query.from, query.to);
  const search = str(firstParam(query.search));
  const halves = SOURCES.map(({ name, table, at, status, words }) => {
    const { where, params } = givenFilters([
      [`${status} = ?`, str(firstParam(query.status))],
      [`${at} >= ?`, from],
      [`${at} < ?`, to],
      [`${words} LIKE ? ESCAPE '!'`, search && likePattern(search)],
    ]);
    return { sql: `SELECT '${name}' AS source, rowid AS position, ${at} AS at FROM ${table} WHERE ${where}`, params };
  });
  return { sql: halves.map(({ sql }) => sql).join(' UNION ALL '), params: halves.flatMap(({ params }) => params) };
}

function listedReturn(row: ReturnListRow): ReturnListRow {
  return {
    ...row,
    reason: shownReason(row.reason),
    credit_action: shownCreditAction(row.credit_action),
    total_return_value: pesos(row.total_return_value),
  };
}
