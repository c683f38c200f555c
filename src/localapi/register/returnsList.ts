import type { AppDbTx } from '@/devicedb/AppDb';
import { requirePermission } from '@/localapi/core/guards';
import { dayWindow, firstParam, likePattern, slicePage, trimmed } from '@/localapi/core/params';
import { END, lookUp } from '@/localapi/core/readInParts';
import { readRow } from '@/localapi/core/readRow';
import type { Query, RouteContext, Router } from '@/localapi/core/Router';
import { shownCreditAction, shownReason } from '@/localapi/orders/returnRequest';
import { type Centavos, pesos } from '@/rules/money';
import type { ReturnListRow } from '@/rules/records/ReturnRecord';

/** A return's table, its number there, and its time. */
type Found = [source: 'order' | 'pos', position: number, at: string];

type ReturnRow = Omit<ReturnListRow, 'total_return_value'> & { total_return_value: Centavos };

/** For FROM: the returns of a JSON list of `Found`, with the documents that they belong to. */
const returnsSql = (list: string) => `(
    SELECT key, value, value ->> 0 AS source, value ->> 1 AS position, value ->> 2 AS at FROM json_each(${list})
  )
  LEFT JOIN order_returns orders_back ON source = 'order' AND orders_back.rowid = position
  LEFT JOIN pos_returns sales_back ON source = 'pos' AND sales_back.rowid = position
  LEFT JOIN orders ON orders.id = order_id
  LEFT JOIN pos_transactions sales ON sales.id = sale_id
  LEFT JOIN customers ON customers.id = ifnull(orders_back.customer_id, sales_back.customer_id)`;

export function registerReturnsList(router: Router): void {
  router.get('/returns', listReturns);
}

/** The returns of register sales and of orders in one list, newest first. */
async function listReturns(context: RouteContext) {
  requirePermission(context, 'orders.return', 'orders.read', 'pos.transactions.return', 'pos.transactions.read');
  const { db, query } = context;
  const all = await findReturns(db, query);
  const search = trimmed(firstParam(query.search));
  const found = search ? await searchReturns(db, all, likePattern(search)) : all;
  const { data, current_page, last_page, per_page, total } = slicePage(found, query);
  const rows = await db.all<ReturnRow>(
    `SELECT source, ifnull(orders_back.id, sales_back.id) AS id,
      coalesce(orders_back.return_no, sales_back.return_no, '') AS return_no,
      ifnull(order_no, transaction_no) AS reference_no, ifnull(order_id, sale_id) AS reference_id,
      coalesce(customers.name, sales.customer_name, 'Walk-in') AS customer_name,
      ifnull(orders_back.reason, sales_back.reason) AS reason, ifnull(credit_action, refund_method) AS credit_action,
      ifnull(amount, refund_amount) AS total_return_value, ifnull(orders_back.status, 'completed') AS status,
      at AS requested_at
    FROM ${returnsSql('?')}
    -- Approving a request deletes it, which may just have happened.
    WHERE ifnull(orders_back.id, sales_back.id) IS NOT NULL
    ORDER BY key`,
    [JSON.stringify(data)],
  );
  return { data: rows.map(listedReturn), current_page, last_page, per_page, total };
}

/** Newest first. */
async function findReturns(db: AppDbTx, query: Query): Promise<Found[]> {
  const { from = '', to = END } = dayWindow(query.from, query.to);
  const { found } = await readRow<{ found: string }>(
    db,
    `SELECT json_group_array(json_array(source, position, at)) AS found FROM (
      SELECT 'order' AS source, rowid AS position, ifnull(requested_at, created_at) AS at FROM order_returns
      WHERE at >= ?1 AND at < ?2 AND (?3 IS NULL OR status = ?3)
      UNION ALL
      SELECT 'pos', rowid, created_at FROM pos_returns
      WHERE created_at >= ?1 AND created_at < ?2 AND (?3 IS NULL OR ?3 = 'completed')
      ORDER BY at DESC, source, position DESC LIMIT -1
    )`,
    [from, to, trimmed(firstParam(query.status))],
  );
  return JSON.parse(found);
}

async function searchReturns(db: AppDbTx, returns: readonly Found[], pattern: string): Promise<Found[]> {
  const found = await lookUp<{ value: string }>(
    db,
    `SELECT value FROM ${returnsSql('?2')}
    WHERE concat_ws(char(10), orders_back.return_no, sales_back.return_no, order_no, transaction_no, customers.name,
      iif(sales.customer_id IS NULL, ifnull(sales.customer_name, iif(sale_id IS NULL, NULL, 'Walk-in')), NULL)
    ) LIKE ?1 ESCAPE '!'
    ORDER BY key`,
    [pattern],
    returns,
    75,
  );
  return found.map(({ value }) => JSON.parse(value));
}

function listedReturn(row: ReturnRow): ReturnListRow {
  return {
    ...row,
    reason: shownReason(row.reason),
    credit_action: shownCreditAction(row.credit_action),
    total_return_value: pesos(row.total_return_value),
  };
}
