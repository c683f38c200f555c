import { requirePermission } from '@/localapi/core/guards';
import { dayWindow, firstParam, likePattern, metaPage, pageParams, str } from '@/localapi/core/params';
import type { Query, RouteContext, Router } from '@/localapi/core/Router';
import { POSTED_SQL } from '@/localapi/customers/orderAccount';
import type { SalesFeedRow } from '@/rules/records/PosTransaction';

/** Which sales and orders remain for each value of `voided`. Any other value keeps all of them. */
const KEPT = new Map([
  ['exclude', { pos: "status <> 'voided'", order: "status <> 'cancelled'" }],
  ['only', { pos: "status = 'voided'", order: "status = 'cancelled'" }],
  ['pending', { pos: "void_status = 'pending'", order: 'FALSE' }],
]);

export function registerSalesFeed(router: Router): void {
  router.get('/reports/sales/transactions', listFeed);
}

/** Register sales and orders in one list, newest first. A deleted draft was never a sale. */
async function listFeed(context: RouteContext) {
  requirePermission(context, 'reports.read');
  const { db, query } = context;
  const { page, perPage } = pageParams(query);
  const { pos, order, search, params } = feedFilters(query);
  // A search reads all rows, so it does that once for both the page and the total. Without one, an index gives each of
  // them faster.
  const found = search
    ? { kept: 'MATERIALIZED', total: '(SELECT count(*) FROM found)' }
    : {
        kept: 'NOT MATERIALIZED',
        total: `(SELECT count(*) FROM pos_transactions WHERE ${pos}) + (SELECT count(*) FROM orders WHERE ${order})`,
      };
  const rows = await db.all<SalesFeedRow & { total: number }>(
    `WITH named AS MATERIALIZED (SELECT id FROM customers WHERE name LIKE ?3 ESCAPE '!'),
    found (source, position, at) AS ${found.kept} (
      SELECT 'pos', rowid, transacted_at FROM pos_transactions WHERE ${pos}
      UNION ALL
      SELECT 'order', rowid, order_date FROM orders WHERE ${order}
    )
    SELECT counted.total, source, ifnull(sales.id, orders.id) AS id, ifnull(transaction_no, order_no) AS reference_no,
      at AS transacted_at, ifnull(customers.name, sales.customer_name) AS customer_name, NULL AS branch_name,
      ifnull(sales.total_amount, orders.total_amount) / 100.0 AS total_amount,
      iif('voided' = sales.status OR 'cancelled' = orders.status, 'voided', 'completed') AS status,
      CASE
        WHEN source = 'pos' OR orders.status <> 'cancelled' AND amount_paid >= orders.total_amount THEN 'paid'
        WHEN orders.status <> 'cancelled' AND amount_paid > 0 THEN 'partial'
        ELSE 'unpaid'
      END AS payment_status,
      void_status,
      iif(source = 'pos',
        (SELECT count(*) FROM pos_transaction_items WHERE transaction_id = sales.id),
        (SELECT count(*) FROM order_items WHERE order_id = orders.id)
      ) AS item_count
    FROM (SELECT ${found.total} AS total) AS counted
    LEFT JOIN (SELECT * FROM found ORDER BY at DESC, position DESC LIMIT ?4 OFFSET ?5) AS page
    LEFT JOIN pos_transactions sales ON source = 'pos' AND sales.rowid = position
    LEFT JOIN orders ON source = 'order' AND orders.rowid = position
    LEFT JOIN customers ON customers.id = ifnull(sales.customer_id, orders.customer_id)
    ORDER BY at DESC, position DESC`,
    [...params, perPage, (page - 1) * perPage],
  );
  const sales: SalesFeedRow[] = [];
  let total = 0;
  for (const { total: counted, ...sale } of rows) {
    total = counted;
    // A page beyond the last one has the total alone.
    if (sale.id !== null) sales.push(sale);
  }
  return metaPage(sales, total, page, perPage);
}

/** The conditions read the first day, the end of the last one and the search as ?1, ?2 and ?3. */
function feedFilters(query: Query) {
  const days = dayWindow(query.from, query.to);
  const { from = '', to = '9' } = days;
  const source = firstParam(query.source);
  const kept = KEPT.get(firstParam(query.voided) ?? '');
  const search = str(firstParam(query.search));
  const named = 'customer_id IN named';
  // A search over all days reads the tables in their stored order, because going by date takes longer.
  const dated = search === null || 'from' in days || 'to' in days;
  const pos = [
    dated ? 'transacted_at >= ?1 AND transacted_at < ?2' : 'TRUE',
    source === 'order' && 'FALSE',
    kept?.pos,
    search && `(transaction_no LIKE ?3 ESCAPE '!' OR customer_name LIKE ?3 ESCAPE '!' OR ${named})`,
  ];
  const order = [
    dated ? 'order_date >= ?1 AND order_date < ?2' : 'TRUE',
    `(${POSTED_SQL} OR voided_at IS NOT NULL)`,
    source === 'pos' && 'FALSE',
    kept?.order,
    search && `(order_no LIKE ?3 ESCAPE '!' OR ${named})`,
  ];
  return {
    pos: pos.filter(Boolean).join(' AND '),
    order: order.filter(Boolean).join(' AND '),
    search,
    params: [from, to, search && likePattern(search)],
  };
}
